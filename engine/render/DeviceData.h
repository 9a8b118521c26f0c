#pragma once

#include <memory>

/// What the graphics card keeps of a texture, a mesh or a canvas call. The renderer attaches it when it first draws the
/// thing; nobody else looks at it, and without a card there is none.
class DeviceData
{
public:
	virtual ~DeviceData() = default;
};

using DeviceDataPtr = std::unique_ptr<DeviceData>;
