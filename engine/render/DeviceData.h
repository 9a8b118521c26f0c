#pragma once

#include <memory>

/// What the GPU keeps of a texture, a mesh or a canvas call. The renderer attaches it when it first draws the
/// thing; nobody else looks at it, and without a GPU it is null.
class DeviceData
{
public:
	virtual ~DeviceData() = default;
};

using DeviceDataPtr = std::unique_ptr<DeviceData>;
