#pragma once

#include "engine/render/Renderer.h"

class OgrePainter;

/// Draws with OGRE into the graphics context that is current: open the window first. Put it into the world before the
/// first object:
///
///	world.Put<Renderer>(std::make_unique<OgreRenderer>(world, window.Width(), window.Height()));
class OgreRenderer : public Renderer
{
public:
	OgreRenderer(World& world, int width, int height);
	~OgreRenderer() override;

	void Clear(RenderTarget& target, const Color& color = { 0, 0, 0, 0 }) override;
	void DrawOver(RenderTarget& target, const Material& material) override;
	TexturePtr Read(const RenderTarget& target) override;
	TexturePtr ReadScreen() override;
	void WarmUp(const std::vector<MaterialPtr>& materials) override;
	bool IsDrawing() const override { return true; }
	bool IsSoftware() const override;

protected:
	void DrawFrame() override;

private:
	friend class OgrePainter;
	std::unique_ptr<OgrePainter> _painter;
	std::string _lastError;
};
