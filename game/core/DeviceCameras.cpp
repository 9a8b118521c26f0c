/*
 * Supplies a painted picture in place of a real camera's. Open makes one, warm or cold by the side
 * the camera faces; it stands still until Play, and then each Update paints the whole small
 * texture anew.
 */
#include "game/core/DeviceCameras.h"

#include <cmath>

namespace
{

/// Soft colours that drift slowly across the picture; warm ones for the front, cold ones for the back.
class DriftingColours : public CameraPicture
{
public:
	// Keeps the proportions of the screen: 1920 by 1080 gives 64 by 36. Multiplying before
	// dividing matters, as these are whole numbers.
	DriftingColours(bool warm, int width, int height)
		: _warm(warm), _texture(std::make_shared<Texture>(kWidth, kWidth * height / width))
	{
	}

	void Play() override { _plays = true; }
	void Stop() override { _plays = false; }
	const TexturePtr& GetTexture() const override { return _texture; }
	void Update(double seconds) override
	{
		// The remainder is taken while the time is still a double, so that a float stays precise
		// enough for a smooth wave after hours of play.
		if (_plays)
			Paint(static_cast<float>(std::fmod(seconds, 1000)));
	}

private:
	static constexpr int kWidth = 64; // drawn larger, which makes it soft

	void Paint(float seconds)
	{
		std::vector<std::uint8_t> pixels;
		for (int y = 0; y < _texture->Height(); y++)
			for (int x = 0; x < kWidth; x++)
			{
				// The wave runs from 0 to 1, so strong lies between 110 and 230 and weak between
				// 90 and 140, which fits a byte. At 1 a warm pixel is 230, 120, 90.
				const float wave = 0.5f + 0.5f * std::sin(static_cast<float>(x + y) * 0.08f + seconds);
				const auto strong = static_cast<std::uint8_t>(110 + 120 * wave);
				const auto weak = static_cast<std::uint8_t>(90 + 50 * (1 - wave));
				pixels.insert(pixels.end(), { _warm ? strong : weak, 120, _warm ? weak : strong, 255 });
			}
		_texture->SetPixels(pixels);
	}

	bool _warm;
	bool _plays = false;
	TexturePtr _texture;
};

} // namespace

std::unique_ptr<CameraPicture> DeviceCameras::Open(const CameraDevice& camera, int width, int height)
{
	return std::make_unique<DriftingColours>(camera.isFrontFacing, width, height);
}
