/// The cameras built into the device, and the live picture of one of them.
///
/// By itself this class has one camera on each side, which show moving colours: a stand-in for machines without a camera.
#pragma once

#include "engine/render/Texture.h"
#include "engine/scene/World.h"

#include <memory>
#include <vector>

/// A picture that changes while it plays.
class CameraPicture
{
public:
	virtual ~CameraPicture() = default;
	virtual void Play() = 0;
	/// The last picture stays.
	virtual void Stop() = 0;
	virtual const TexturePtr& GetTexture() const = 0;
	/// Called once a frame.
	virtual void Update(double seconds) = 0;
};

struct CameraDevice
{
	std::string name;
	bool isFrontFacing = false;
};

class DeviceCameras : public Service
{
public:
	explicit DeviceCameras(World&) {}

	virtual std::vector<CameraDevice> List() const { return _cameras; }
	/// Without cameras there is nothing to open.
	void SetStandIns(std::vector<CameraDevice> cameras) { _cameras = std::move(cameras); }
	virtual std::unique_ptr<CameraPicture> Open(const CameraDevice& camera, int width, int height);

private:
	std::vector<CameraDevice> _cameras{ { "Back", false }, { "Front", true } };
};
