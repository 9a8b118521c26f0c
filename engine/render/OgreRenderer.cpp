#include "engine/render/OgreRenderer.h"

#include "engine/render/OgrePainter.h"

OgreRenderer::OgreRenderer(World& world, int width, int height) : Renderer(world)
{
	SetScreenSize(width, height);
	_painter = std::make_unique<OgrePainter>(*this, width, height);
}

OgreRenderer::~OgreRenderer() = default;

void OgreRenderer::DrawFrame()
{
	_painter->Frame();
}

void OgreRenderer::Clear(RenderTarget& target, const Color& color)
{
	_painter->Clear(target, color);
}

void OgreRenderer::DrawOver(RenderTarget& target, const Material& material)
{
	_painter->Over(target, material);
}

void OgreRenderer::DrawCamera(Camera& camera)
{
	_painter->Single(camera);
}

TexturePtr OgreRenderer::Read(const RenderTarget& target)
{
	return _painter->Read(&target);
}

TexturePtr OgreRenderer::ReadScreen()
{
	return _painter->Read(nullptr);
}

void OgreRenderer::WarmUp(const std::vector<MaterialPtr>& materials)
{
	_painter->WarmUp(materials);
}

int OgreRenderer::DrawCount() const
{
	return _painter->Card().DrawCount();
}

std::string OgreRenderer::CardName() const
{
	return _painter->Card().CardName();
}
