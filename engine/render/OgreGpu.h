#pragma once

#include "engine/render/CanvasCallData.h"
#include "engine/render/DeviceData.h"
#include "engine/render/Mesh.h"
#include "engine/render/SkinnedRenderer.h"
#include "engine/render/Texture.h"
#include "engine/render/Uniforms.h"

#include <OgreGpuProgramParams.h>
#include <OgreHardwareBufferManager.h>
#include <OgreHighLevelGpuProgram.h>
#include <OgreRenderOperation.h>
#include <OgreTexture.h>
#include <OgreTextureUnitState.h>

#include <memory>
#include <set>
#include <span>
#include <string>
#include <vector>

namespace Ogre
{
class LogManager;
class RenderSystem;
class RenderWindow;
class Root;
class Viewport;
} // namespace Ogre

class OgreGpu;

/// A GPU resource. Whichever goes first, it or the GPU, nothing dangles.
class GpuThing : public DeviceData
{
public:
	explicit GpuThing(OgreGpu& gpu);
	~GpuThing() override;

protected:
	friend class OgreGpu;
	virtual void Free() = 0;
	void Leave();
	OgreGpu* _gpu;
};

class GpuTexture : public GpuThing
{
public:
	using GpuThing::GpuThing;
	~GpuTexture() override { Leave(); }
	Ogre::TexturePtr texture;
	Ogre::Viewport* viewport = nullptr; // targets only
	Ogre::Sampler* sampler = nullptr;   // with which it was bound last
	std::uint32_t version = 0;          // goes up with each upload

protected:
	void Free() override;
};

/// Vertex and index buffers.
class GpuGeometry : public GpuThing
{
public:
	explicit GpuGeometry(OgreGpu& gpu);
	~GpuGeometry() override { Leave(); }

	/// Copies vertices into one of its vertex buffers, which grows when it has to.
	void SetVertices(int stream, const void* data, std::size_t count, std::size_t size, bool changesOften);
	void SetIndices(std::span<const std::uint32_t> indices, bool changesOften);
	void ShareStream(int stream, const GpuGeometry& other);
	void ShareIndices(const GpuGeometry& other) { _indices.indexBuffer = other._indices.indexBuffer; }

	std::uint32_t version = ~0u;

protected:
	friend class OgreGpu;
	void Free() override;
	std::unique_ptr<Ogre::VertexData> _vertices;
	Ogre::IndexData _indices;
};

/// A vertex and a fragment shader with the places of their uniforms.
struct GpuProgram
{
	Ogre::HighLevelGpuProgramPtr vertex;
	Ogre::HighLevelGpuProgramPtr fragment;
	Ogre::GpuProgramParametersSharedPtr vertexValues;
	Ogre::GpuProgramParametersSharedPtr fragmentValues;

	struct Block
	{
		std::size_t start = 0;
		std::size_t size = 0; // in floats; 0: not used
	};
	Block vertexUniforms;
	Block fragmentUniforms;
	Block material;
	std::vector<std::string> pictures; // samplers by texture unit
	bool isBroken = false;
	std::string complaints; // the compiler's, where it is broken
};

/// Blending, culling and the depth test.
struct GpuState
{
	eBlend source = eBlend::One;
	eBlend target = eBlend::Zero;
	eCull cull = eCull::Back;
	bool testsDepth = true;
	bool writesDepth = true;
	bool writesColor = true;
	float bias = 0;
	friend bool operator==(const GpuState&, const GpuState&) = default;
};

/// The GPU as OGRE offers it, cut down to what our own renderer needs: it owns all OGRE objects, and everything
/// above it speaks in our textures, meshes and numbers.
class OgreGpu
{
public:
	/// Draws into the graphics context that is current.
	OgreGpu(int width, int height);
	~OgreGpu();

	void ResizeWindow(int width, int height);
	void BeginFrame();
	void EndFrame();

	/// Null is the window. The viewport is in shares of the picture, from its bottom left.
	void SetTarget(const Texture* target, const Vec4& area = { 0, 0, 1, 1 });
	/// Pictures are stored from the top down, so drawing into one has to stand on its head.
	bool IsUpsideDown() const { return _upsideDown; }
	/// Draws only inside this part of the viewport: left, bottom, right and top, from -1 to 1.
	void SetScissor(const Vec4& part);
	void Clear(bool color, bool depth, const Color& value);
	/// From now on the target has its depth in a texture of the same size, which shaders can read.
	void SetDepth(const Texture& target, const Texture& depth);
	/// Resolves a multisampled target; for others it does nothing.
	void FinishTarget(const Texture& target);

	std::unique_ptr<GpuProgram> MakeProgram(const std::string& name, const std::string& vertex, const std::string& fragment);
	void Use(GpuProgram& program);
	/// What the program does not read is left out.
	void SetUniforms(GpuProgram& program, const VertexUniforms& uniforms);
	void SetUniforms(GpuProgram& program, const FragmentUniforms& uniforms);
	void SetMaterial(GpuProgram& program, std::span<const Vec4> values);
	void SetState(const GpuState& state);
	/// While set, whatever is drawn takes its coverage off the target's alpha instead of adding it.
	void SetErasesAlpha(bool erases);
	bool ErasesAlpha() const { return _erasesAlpha; }
	void SetPicture(int unit, const Texture& texture);
	/// Another one when its pixels have changed.
	std::uint32_t VersionOf(const Texture& texture) { return DeviceTextureOf(texture).version; }
	/// Call it after the uniforms of the program have been set.
	void Draw(const GpuGeometry& geometry, std::uint32_t firstIndex, std::uint32_t indexCount);

	/// Meshes and canvas calls keep their geometry on the GPU until they change.
	GpuGeometry& GeometryOf(const Mesh& mesh);
	GpuGeometry& GeometryOf(const Mesh& mesh, const SkinnedRenderer& skin);
	GpuGeometry& GeometryOf(const CanvasCallData& call);
	/// For triangles that change in every frame.
	void SetDynamicGeometry(
		GpuGeometry& geometry, std::span<const CanvasVertex> vertices, std::span<const std::uint32_t> indices);

	/// Both have the same size and format.
	void Copy(const Texture& from, const Texture& into);
	void Read(const Texture* target, Texture& into);
	/// Flushes the command buffer: the GPU starts with what has been drawn so far.
	void StartWork();
	std::string GpuName() const;

private:
	friend class GpuThing;
	friend class GpuTexture;
	template <class T>
	T& ThingOf(DeviceDataPtr& device);
	GpuTexture& DeviceTextureOf(const Texture& texture);
	void Upload(const Texture& texture, GpuTexture& device);
	Ogre::Sampler& SamplerOf(const Texture& texture);

	std::unique_ptr<Ogre::LogManager> _log;
	std::unique_ptr<Ogre::Root> _root;
	Ogre::RenderSystem* _system = nullptr;
	Ogre::RenderWindow* _window = nullptr;
	Ogre::Viewport* _windowViewport = nullptr;
	std::set<GpuThing*> _things;
	Ogre::SamplerPtr _samplers[10];
	GpuProgram* _program = nullptr;
	GpuState _state;
	bool _stateIsKnown = false;
	bool _erasesAlpha = false;
	bool _upsideDown = false;
	GpuTexture* _pictures[16] = {}; // what each unit holds
	const Texture* _target = nullptr;
	int _nextName = 0;
};
