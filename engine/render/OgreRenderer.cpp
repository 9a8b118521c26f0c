#include "engine/render/OgreRenderer.h"

#include "engine/core/Log.h"
#include "engine/render/OgrePainter.h"

OgreRenderer::OgreRenderer(World& world, int width, int height) : Renderer(world)
{
	SetScreenSize(width, height);
	_painter = std::make_unique<OgrePainter>(*this, width, height);
}

OgreRenderer::~OgreRenderer() = default;

void OgreRenderer::DrawFrame()
{
	try
	{
		_painter->Frame();
	}
	catch (const std::exception& error)
	{
		// A texture too large for this GPU, say. It will fail in every frame: one line is enough, and the rest goes on.
		if (_lastError != error.what())
			Log::Exception(error, "drawing a frame");
		_lastError = error.what();
	}
}

void OgreRenderer::Clear(RenderTarget& target, const Color& color) { _painter->Clear(target, color); }

void OgreRenderer::DrawOver(RenderTarget& target, const Material& material) { _painter->Over(target, material); }

TexturePtr OgreRenderer::Read(const RenderTarget& target) { return _painter->Read(&target); }

TexturePtr OgreRenderer::ReadScreen() { return _painter->Read(nullptr); }

void OgreRenderer::WarmUp(const std::vector<MaterialPtr>& materials) { _painter->WarmUp(materials); }

bool OgreRenderer::IsSoftware() const { return _painter->IsSoftware(); }
