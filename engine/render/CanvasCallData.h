#pragma once

#include "engine/render/Canvas.h"
#include "engine/render/DeviceData.h"

#include <vector>

class Renderer;

/// A canvas call as the renderer keeps it: plain values that are read when the frame is drawn. Tests look at them, too.
class CanvasCallData : public CanvasCall
{
public:
	explicit CanvasCallData(Renderer& renderer);
	~CanvasCallData() override;

	void SetGeometry(std::span<const CanvasVertex> newVertices, std::span<const std::uint32_t> newIndices) override;
	void SetPicture(const TexturePtr& newTexture, eCanvasEffect newEffect, const TexturePtr& newMask) override;
	void SetClip(const CanvasClip& newClip) override { clip = newClip; }
	void SetMatrix(const Mat4& newMatrix) override { matrix = newMatrix; }
	void SetAlpha(float newAlpha) override { alpha = newAlpha; }
	void SetQueue(int newQueue) override { queue = newQueue; }
	void SetLayer(int newLayer) override { layer = newLayer; }
	void SetVisible(bool newVisible) override { visible = newVisible; }

	std::vector<CanvasVertex> vertices;
	std::vector<std::uint32_t> indices;
	std::uint32_t version = 0; // of the geometry
	TexturePtr texture;
	TexturePtr mask;
	eCanvasEffect effect = eCanvasEffect::Picture;
	CanvasClip clip;
	Mat4 matrix{ 1 };
	float alpha = 1;
	int queue = 3000;
	int layer = 5;
	bool visible = true;
	mutable DeviceDataPtr device;

private:
	Renderer& _renderer;
};
