/*
 * Keeps the screen size, quality levels and frame count, and merges post effects; the drawing
 * itself is left to the virtual DrawFrame. The constructor enters the Draw phase, whose Run counts
 * the frame, calls the beforeFrame list and then draws.
 */
#include "engine/render/Renderer.h"

#include "engine/core/Log.h"
#include "engine/render/CanvasCallData.h"

#include <algorithm>
#include <fstream>

Renderer::Renderer(World& world) : _world(world), _globals("Unlit", "Globals")
{
	// Fields not named fall back to the defaults of Quality, not to the level before: level 2 has
	// 1 sample.
	_levels[0] = { .lightsPerObject = 2, .shadowDistance = 0, .postEffects = false };
	_levels[1] = { .lightsPerObject = 4, .shadowDistance = 20 };
	_levels[2] = { .lightsPerObject = 4, .shadowDistance = 25 };
	_levels[3] = { .samples = 2, .lightsPerObject = 4, .shadowDistance = 25 };
	SetQualityLevel(_qualityLevel);
	world.Enter(ePhase::Draw, *this);
}

Renderer::~Renderer() = default;

std::unique_ptr<CanvasCall> Renderer::MakeCanvasCall() { return std::make_unique<CanvasCallData>(*this); }

void Renderer::SetScreenSize(int width, int height)
{
	_width = std::max(width, 1);
	_height = std::max(height, 1);
}

void Renderer::SetQualityLevel(int level)
{
	_qualityLevel = std::clamp(level, 0, kQualityLevels - 1);
	// This is a copy, so a change made through QualityOf shows only after the level is set again.
	_quality = _levels[_qualityLevel];
}

float Renderer::RenderScale() const
{
	constexpr float kLowest = 0.5f;
	// A scale of 1.5 goes down to 0.5. One of 0.4 stays 0.4, since min keeps the lower end from
	// rising above it.
	return Blend(std::min(kLowest, _quality.renderScale), _quality.renderScale, _dynamicResolution);
}

TexturePtr Renderer::Read(const RenderTarget& target) { return std::make_shared<Texture>(target.Width(), target.Height()); }

TexturePtr Renderer::ReadScreen() { return std::make_shared<Texture>(_width, _height); }

bool Renderer::SaveScreenshot(const std::string& path)
{
	const std::string png = ReadScreen()->ToPng();
	std::ofstream file(path, std::ios::binary);
	file.write(png.data(), static_cast<std::streamsize>(png.size()));
	file.close();
	if (file)
		return true;
	Log::Error("Cannot write the screenshot " + path + ".");
	return false;
}

PostLook Renderer::CombinedPostLook(unsigned layers) const
{
	std::vector<PostEffects*> effects = _postEffects;
	std::erase_if(effects, [&](const PostEffects* effect) { return (layers >> effect->Owner().Layer() & 1) == 0; });
	// Ascending, so the highest priority is applied last and overwrites the others. Among equals
	// the order of the list stays, and the later one wins.
	std::stable_sort(
		effects.begin(), effects.end(), [](const PostEffects* a, const PostEffects* b) { return a->priority < b->priority; });
	PostLook look;
	for (const PostEffects* effect : effects)
		effect->ApplyTo(look);
	return look;
}

void Renderer::Run(ePhase)
{
	++_frame;
	for (std::size_t i = 0; i < beforeFrame.size(); ++i)
		beforeFrame[i]();
	DrawFrame();
}
