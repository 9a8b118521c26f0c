/*
 * Holds the latest state of one canvas call for the renderer, which keeps a plain pointer to it
 * from construction to destruction.
 */
#include "engine/render/CanvasCallData.h"

#include "engine/render/Renderer.h"

CanvasCallData::CanvasCallData(Renderer& renderer) : _renderer(renderer) { _renderer._canvasCalls.push_back(this); }

CanvasCallData::~CanvasCallData() { std::erase(_renderer._canvasCalls, this); }

void CanvasCallData::SetGeometry(std::span<const CanvasVertex> newVertices, std::span<const std::uint32_t> newIndices)
{
	vertices.assign(newVertices.begin(), newVertices.end());
	indices.assign(newIndices.begin(), newIndices.end());
	// Goes up even if the new geometry equals the old; a new picture leaves it alone.
	++version;
}

void CanvasCallData::SetPicture(const TexturePtr& newTexture, eCanvasEffect newEffect, const TexturePtr& newMask)
{
	texture = newTexture;
	effect = newEffect;
	mask = newMask;
}
