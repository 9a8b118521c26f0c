#pragma once

#include "engine/render/Drawable.h"
#include "engine/render/Mesh.h"

/// Draws a mesh with skinning and blend shapes. Its bones are ordinary objects.
class SkinnedRenderer : public Drawable
{
public:
	FIELDS(SkinnedRenderer, bones)

	Bounds WorldBounds() const override;
	void Draw(DrawList& list) override;
	const MeshPtr& GetMesh() const { return _mesh; }
	void SetMesh(MeshPtr mesh);

	std::size_t BlendShapeCount() const { return _weights.size(); }
	const std::string& BlendShapeName(std::size_t index) const;
	/// -1 when there is none of that name.
	int FindBlendShape(std::string_view name) const;
	/// 0 to 100. An index that does not exist is 0 and stays so.
	float BlendShapeWeight(int index) const;
	void SetBlendShapeWeight(int index, float weight);

	std::vector<Ref<Object>> bones; // in the order of the mesh's bones

	// For the renderer

	/// Skins the vertices on the CPU. False when nothing has changed since the last call.
	bool UpdateSkin();
	struct SkinVertex
	{
		Vec3 position;
		Vec3 normal;
	};
	/// In the world.
	const std::vector<SkinVertex>& Skin() const { return _skin; }
	std::uint32_t SkinVersion() const { return _skinVersion; }
	mutable DeviceDataPtr device;

protected:
	void OnCloned(const Component& original) override;

private:
	void ApplyBlendShapes();
	void Measure();

	MeshPtr _mesh;
	std::vector<float> _weights;
	std::vector<Mat4> _pose;
	std::vector<SkinVertex> _shaped; // with blend shapes, before the bones
	std::vector<SkinVertex> _skin;
	std::vector<Bounds> _boneBounds; // of what hangs on each bone, before it moves
	std::uint32_t _skinVersion = 0;
	bool _shapesChanged = true;
};
