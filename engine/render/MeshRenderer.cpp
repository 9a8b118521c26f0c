/*
 * Gives an object a mesh to draw, built from its fields on loading or set by code. Loading also
 * makes the material that goes with a shape; later on, animated fields reach the picture through
 * that material's colour, and the mesh stays as it is.
 */
#include "engine/render/MeshRenderer.h"

#include "engine/render/DrawList.h"

MeshPtr MakeShape(eMeshShape shape, const Vec3& size, float tiles)
{
	switch (shape)
	{
	case eMeshShape::None:
		break;
	case eMeshShape::Quad:
		return Mesh::Quad(size.x, size.y);
	case eMeshShape::Plane:
		return Mesh::Plane(size.x, size.z, tiles);
	case eMeshShape::Box:
		return Mesh::Box(size);
	case eMeshShape::Sphere:
		// Sizes are from side to side, so the radius is half of x; z has no effect on round
		// shapes.
		return Mesh::Sphere(size.x / 2);
	case eMeshShape::Cylinder:
		return Mesh::Cylinder(size.x / 2, size.y);
	}
	return nullptr;
}

void MeshRenderer::SetMesh(MeshPtr mesh) { _mesh = std::move(mesh); }

void MeshRenderer::OnLoaded()
{
	// Without a shape, mesh and material are left as code has set them.
	if (shape == eMeshShape::None)
		return;
	_mesh = MakeShape(shape, size, tiles);
	const auto material = std::make_shared<Material>(shader, Owner().Name());
	material->SetColor("_BaseColor", color);
	if (const TexturePtr texture = LoadPicture(picture))
	{
		// Others may show the same picture, so nobody takes its repetition away again.
		if (tiles != 1)
			texture->SetRepeating(true);
		material->SetTexture("_MainTex", texture);
	}
	SetSharedMaterial(material);
}

void MeshRenderer::OnFieldsAnimated()
{
	// The renderer's own material is tinted, so that others sharing the original keep their
	// colour.
	if (const MaterialPtr material = OwnMaterial())
		material->SetColor("_BaseColor", color);
}

Bounds MeshRenderer::WorldBounds() const
{
	if (_mesh == nullptr)
		return { Owner().Position(), Owner().Position() };
	return _mesh->LocalBounds().Moved(Owner().WorldMatrix());
}

void MeshRenderer::Draw(DrawList& list)
{
	if (_mesh != nullptr)
		list.AddMesh(*this, *_mesh, Owner().WorldMatrix());
}

void MeshRenderer::OnCloned(const Component& original)
{
	Drawable::OnCloned(original);
	// The mesh is not among the FIELDS, so it is handed over here. Both renderers then share it.
	_mesh = static_cast<const MeshRenderer&>(original)._mesh;
}
