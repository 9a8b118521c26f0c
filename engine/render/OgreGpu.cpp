/*
 * Wraps OGRE's GL render system so that a renderer can draw with textures, meshes, programs and
 * plain state. Textures, meshes, skins and canvas calls carry a slot for their GPU side, which is
 * filled on first use, refreshed when the source has changed and made anew for another OgreGpu. A
 * frame runs from BeginFrame through SetTarget, Use, uniforms, pictures and state to Draw, then
 * EndFrame. Program, pictures and state are remembered to skip repeated binding, so whatever
 * disturbs them behind that memory has to reset it. GPU things register with their OgreGpu, and
 * either side may be destroyed first.
 */
#include "engine/render/OgreGpu.h"

#include "engine/core/Log.h"

#include <OgreDepthBuffer.h>
#include <OgreGpuProgramManager.h>
#include <OgreHardwarePixelBuffer.h>
#include <OgreHighLevelGpuProgramManager.h>
#include <OgreLogManager.h>
#include <OgreRenderSystem.h>
#include <OgreRenderTexture.h>
#include <OgreRenderWindow.h>
#include <OgreResourceGroupManager.h>
#include <OgreRoot.h>
#include <OgreTextureManager.h>
#include <OgreViewport.h>

#define GL_GLEXT_PROTOTYPES
#include <GL/gl.h>
#include <GL/glext.h>

#include <algorithm>
#include <bit>
#include <cstring>

static const Ogre::String& Group() { return Ogre::ResourceGroupManager::INTERNAL_RESOURCE_GROUP_NAME; }

// Things on the GPU

GpuThing::GpuThing(OgreGpu& gpu) : _gpu(&gpu) { gpu._things.insert(this); }

// Free is virtual and the derived part is already gone here, so the destructors of GpuTexture and
// GpuGeometry call Leave themselves.
GpuThing::~GpuThing() = default;

// Does nothing once the OgreGpu is gone, because its destructor has freed the thing and set _gpu
// to null.
void GpuThing::Leave()
{
	if (_gpu == nullptr)
		return;
	// Has to come before _gpu is cleared: GpuTexture::Free still reaches through it to the bound
	// pictures.
	Free();
	_gpu->_things.erase(this);
	_gpu = nullptr;
}

void GpuTexture::Free()
{
	// Another texture may soon have the same address.
	for (GpuTexture*& bound : _gpu->_pictures)
		if (bound == this)
			bound = nullptr;
	// OGRE's manager holds a reference of its own, so resetting ours alone would leave the texture
	// in memory.
	if (texture != nullptr)
		Ogre::TextureManager::getSingleton().remove(texture);
	texture.reset();
}

GpuGeometry::GpuGeometry(OgreGpu& gpu) : GpuThing(gpu), _vertices(std::make_unique<Ogre::VertexData>()) {}

// Buffers are reference counted: one that was passed on by ShareStream or ShareIndices lives until
// its last holder lets go.
void GpuGeometry::Free()
{
	_vertices.reset();
	_indices.indexBuffer.reset();
}

// Replaces the buffer of a stream when it is missing or too small, and otherwise overwrites it
// from the start. Buffers do not shrink. While the old one is large enough, size and changesOften
// are not looked at again, so a stream has to keep its vertex layout.
void GpuGeometry::SetVertices(int stream, const void* data, std::size_t count, std::size_t size, bool changesOften)
{
	Ogre::VertexBufferBinding& binding = *_vertices->vertexBufferBinding;
	const bool exists = binding.isBufferBound(static_cast<unsigned short>(stream));
	if (!exists || binding.getBuffer(static_cast<unsigned short>(stream))->getNumVertices() < count)
	{
		// Room to grow, so that a list which gets one line more every frame does not move every frame.
		const std::size_t room = changesOften ? std::max<std::size_t>(count * 3 / 2, 64) : std::max<std::size_t>(count, 1);
		// A count of 100 that changes often gets room for 150, and a count of 10 gets 64. The
		// minimum of 1 in the other case avoids creating an empty buffer.
		const auto usage = changesOften ? Ogre::HBU_CPU_TO_GPU : Ogre::HBU_GPU_ONLY;
		binding.setBinding(static_cast<unsigned short>(stream),
			Ogre::HardwareBufferManager::getSingleton().createVertexBuffer(size, room, usage));
	}
	// The last argument discards the old contents, so the driver need not wait for draws that
	// still read them.
	if (count > 0)
		binding.getBuffer(static_cast<unsigned short>(stream))->writeData(0, count * size, data, true);
	// Stream 0 alone decides how many vertices there are; the other streams need at least as many.
	// A count of zero makes Draw skip the geometry.
	if (stream == 0)
		_vertices->vertexCount = count;
}

// Grows like SetVertices, with room for at least 96 indices if they change often. The number in
// use is not stored: Draw gets its range from the caller.
void GpuGeometry::SetIndices(std::span<const std::uint32_t> indices, bool changesOften)
{
	if (_indices.indexBuffer == nullptr || _indices.indexBuffer->getNumIndexes() < indices.size())
	{
		const std::size_t room =
			changesOften ? std::max<std::size_t>(indices.size() * 3 / 2, 96) : std::max<std::size_t>(indices.size(), 1);
		_indices.indexBuffer = Ogre::HardwareBufferManager::getSingleton().createIndexBuffer(
			Ogre::HardwareIndexBuffer::IT_32BIT, room, changesOften ? Ogre::HBU_CPU_TO_GPU : Ogre::HBU_GPU_ONLY);
	}
	if (!indices.empty())
		_indices.indexBuffer->writeData(0, indices.size_bytes(), indices.data(), true);
}

// Both geometries then hold the same buffer and nothing is copied. If the other one outgrows its
// buffer and gets a new one, this one keeps the old until it shares again.
void GpuGeometry::ShareStream(int stream, const GpuGeometry& other)
{
	_vertices->vertexBufferBinding->setBinding(static_cast<unsigned short>(stream),
		other._vertices->vertexBufferBinding->getBuffer(static_cast<unsigned short>(stream)));
}

// The GPU

/// Hands OGRE's complaints to our log, and drops its chatter.
class LogBridge : public Ogre::LogListener
{
public:
	void messageLogged(const Ogre::String& message, Ogre::LogMessageLevel level, bool, const Ogre::String&, bool& skip) override
	{
		if (level >= Ogre::LML_CRITICAL && complaints != nullptr)
			*complaints += message + "\n";
		else if (level >= Ogre::LML_CRITICAL)
			Log::Error("OGRE: " + message);
		// Set for messages of all levels, so OGRE writes nothing to its own log.
		skip = true;
	}
	std::string* complaints = nullptr; // collects them instead
};
// OGRE's log keeps a bare pointer to the listener, so it has to outlive that log. All OgreGpu
// objects share this one.
static LogBridge bridge;

// Needs a current GL context. The log manager is made before Root, which would otherwise create
// its own and log without our listener.
OgreGpu::OgreGpu(int width, int height) : _log(std::make_unique<Ogre::LogManager>())
{
	_log->createLog("", true, false, true)->addListener(&bridge);
	_root = std::make_unique<Ogre::Root>("", "", "");
	_root->loadPlugin(DRAVIX_OGRE_PLUGINS "/RenderSystem_GL3Plus");
	_root->setRenderSystem(_root->getAvailableRenderers().at(0));
	// False keeps OGRE from opening a window by itself; the one below wraps the current context.
	_root->initialise(false);
	_system = _root->getRenderSystem();

	// With these OGRE adopts the context that is current and leaves swapping the window's buffers
	// to its owner.
	const Ogre::NameValuePairList options{ { "currentGLContext", "true" }, { "externalGLControl", "true" } };
	_window = _root->createRenderWindow("Window", static_cast<unsigned>(width), static_cast<unsigned>(height), false, &options);
	_window->setAutoUpdated(false);
	// No camera, since draws go straight to the render system and not through an OGRE scene.
	_windowViewport = _window->addViewport(nullptr);
}

OgreGpu::~OgreGpu()
{
	// Frees things that outlive the GPU and cuts their link, so that their own destructors do
	// nothing later. Leave would not do here: it erases from the set that this loop walks through.
	for (GpuThing* thing : _things)
	{
		thing->Free();
		thing->_gpu = nullptr;
	}
	// Samplers hold GL objects, so they have to go before Root takes the render system down.
	for (Ogre::SamplerPtr& sampler : _samplers)
		sampler.reset();
	// Root still logs while it shuts down, so it goes before _log.
	_root.reset();
}

std::string OgreGpu::GpuName() const { return _system->getCapabilities()->getDeviceName(); }

/// OGRE would ask the X server to resize a window that it does not know: ours. It only has to learn the new size.
struct WindowSize : Ogre::RenderWindow
{
	// The size members are protected. Naming them through a derived class gives member pointers
	// that fit a plain RenderWindow, so no WindowSize object is ever made.
	static void Set(Ogre::RenderWindow& window, int width, int height)
	{
		window.*(&WindowSize::mWidth) = static_cast<unsigned>(width);
		window.*(&WindowSize::mHeight) = static_cast<unsigned>(height);
	}
};

void OgreGpu::ResizeWindow(int width, int height)
{
	WindowSize::Set(*_window, width, height);
	// The viewport keeps its size in pixels, worked out from its shares of the window, and has to
	// work it out again.
	_windowViewport->_updateDimensions();
}

void OgreGpu::FinishTarget(const Texture& target) { DeviceTextureOf(target).viewport->getTarget()->swapBuffers(); }

// Leaves the target bound with its whole area as the viewport.
void OgreGpu::SetDepth(const Texture& target, const Texture& depth)
{
	unsigned id = 0;
	// Fetched before the target is bound, because creating or uploading the depth texture could
	// change GL's bindings.
	DeviceTextureOf(depth).texture->getCustomAttribute("GLID", &id);
	// The GL call below changes whichever framebuffer is bound, so this has to come first.
	SetTarget(&target);
	glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, id, 0); // OGRE only attaches buffers of its own
}

// Forgets what was bound, so that the first calls of the frame bind everything again. Until Use is
// called, Draw does nothing.
void OgreGpu::BeginFrame()
{
	SetErasesAlpha(false);
	_program = nullptr;
	std::fill(std::begin(_pictures), std::end(_pictures), nullptr);
	SetTarget(nullptr);
	_system->_beginFrame();
}

void OgreGpu::EndFrame() { _system->_endFrame(); }

void OgreGpu::SetTarget(const Texture* target, const Vec4& area)
{
	Ogre::Viewport* viewport = target != nullptr ? DeviceTextureOf(*target).viewport : _windowViewport;
	// The area is left, bottom, width and height, while OGRE measures from the top: a bottom of
	// 0.1 and a height of 0.3 give a top of 0.6.
	viewport->setDimensions(area.x, 1 - area.y - area.w, area.z, area.w);
	_system->_setViewport(viewport);
	_upsideDown = viewport->getTarget()->requiresTextureFlipping();
	_target = target;
	// The side that counts as the front depends on it.
	_stateIsKnown = false;
}

// Works from the current viewport, so SetTarget has to come first.
void OgreGpu::SetScissor(const Vec4& part)
{
	const Ogre::Viewport& viewport = *_system->_getViewport();
	// Maps -1 to the start and 1 to the end: with a start of 0 and a size of 800, 0.5 becomes 600.
	const auto pixel = [](int start, int size, float place) {
		return start + RoundToInt((place * 0.5f + 0.5f) * static_cast<float>(size));
	};
	const auto across = [&](float place) { return pixel(viewport.getActualLeft(), viewport.getActualWidth(), place); };
	// Pixel rows count from the top, so the place is negated unless the picture is stored upside
	// down.
	const auto down = [&](float place) {
		return pixel(viewport.getActualTop(), viewport.getActualHeight(), _upsideDown ? place : -place);
	};
	// Which of the two is smaller depends on the flip. For the upper half, 0 to 1, of 600 rows, an
	// upright target gives 300 and 0, a flipped one 300 and 600.
	const int low = down(part.y), high = down(part.w);
	const Ogre::Rect pixels(across(part.x), std::min(low, high), across(part.z), std::max(low, high));
	// The whole viewport, compared exactly, turns the test off.
	_system->setScissorTest(part != Vec4(-1, -1, 1, 1), pixels);
}

void OgreGpu::Clear(bool color, bool depth, const Color& value)
{
	const unsigned parts = (color ? unsigned(Ogre::FBT_COLOUR) : 0u) | (depth ? unsigned(Ogre::FBT_DEPTH) : 0u);
	_system->clearFrameBuffer(parts, Ogre::ColourValue(value.r, value.g, value.b, value.a));
	// Clearing goes through OGRE's own write masks, so the next SetState sets everything afresh.
	_stateIsKnown = false;
}

// Programs

static GpuProgram::Block BlockOf(const Ogre::GpuProgramParameters& values, const char* name)
{
	// Gives null for a name the shader does not have or the compiler has dropped. The empty block
	// then makes Write do nothing.
	const Ogre::GpuConstantDefinition* found = values._findNamedConstantDefinition(name);
	// The size counts floats: an array of 12 vec4 gives 12 * 4 = 48.
	return found != nullptr ? GpuProgram::Block{ found->physicalIndex, found->arraySize * found->elementSize }
							: GpuProgram::Block{};
}

std::unique_ptr<GpuProgram> OgreGpu::MakeProgram(const std::string& name, const std::string& vertex, const std::string& fragment)
{
	auto program = std::make_unique<GpuProgram>();
	const auto make = [&](const std::string& source, const char* ending, Ogre::GpuProgramType type) {
		// The running number keeps names unique, as OGRE requires, even when a program is made
		// again under the same name.
		auto made = Ogre::HighLevelGpuProgramManager::getSingleton().createProgram(
			name + ending + std::to_string(_nextName++), Group(), "glsl", type);
		made->setSource(source);
		made->load();
		program->isBroken |= made->hasCompileError();
		return made;
	};
	// Both shaders are compiled even if the first fails, so the complaints cover both. The pointer
	// is cleared afterwards, so that later messages go to the log and not into this program.
	bridge.complaints = &program->complaints;
	program->vertex = make(vertex, ".vert", Ogre::GPT_VERTEX_PROGRAM);
	program->fragment = make(fragment, ".frag", Ogre::GPT_FRAGMENT_PROGRAM);
	bridge.complaints = nullptr;
	// A broken program is returned without parameters or blocks, just with its complaints, and
	// Draw skips it.
	if (program->isBroken)
		return program;

	program->vertexValues = program->vertex->createParameters();
	program->fragmentValues = program->fragment->createParameters();
	program->vertexUniforms = BlockOf(*program->vertexValues, "vertexUniforms");
	program->fragmentUniforms = BlockOf(*program->fragmentValues, "fragmentUniforms");
	program->material = BlockOf(*program->fragmentValues, "material");
	for (const auto& [constant, definition] : program->fragmentValues->getConstantDefinitions().map)
		if (definition.isSampler())
		{
			// The size before the push is the unit, so the first sampler gets 0, the next 1, and
			// pictures[unit] names the sampler that reads that unit.
			program->fragmentValues->setNamedConstant(constant, static_cast<int>(program->pictures.size()));
			program->pictures.push_back(constant);
		}
	return program;
}

// Binds the shaders alone; their values are sent by Draw.
void OgreGpu::Use(GpuProgram& program)
{
	if (_program == &program)
		return;
	_program = &program;
	_system->bindGpuProgram(program.vertex->_getBindingDelegate());
	_system->bindGpuProgram(program.fragment->_getBindingDelegate());
}

// Copies raw floats into OGRE's parameters in memory, so the data has to be laid out like the
// shader's array. The shorter side decides: of 24 floats for a block of 16, the first 16 are
// written. With fewer floats than the block holds, the rest keep their old values.
static void Write(Ogre::GpuProgramParameters& values, const GpuProgram::Block& block, const void* data, std::size_t bytes)
{
	if (block.size > 0)
		values._writeRawConstants(block.start, static_cast<const float*>(data), std::min(block.size, bytes / sizeof(float)));
}

void OgreGpu::SetUniforms(GpuProgram& program, const VertexUniforms& uniforms)
{
	Write(*program.vertexValues, program.vertexUniforms, &uniforms, sizeof(uniforms));
}

void OgreGpu::SetUniforms(GpuProgram& program, const FragmentUniforms& uniforms)
{
	Write(*program.fragmentValues, program.fragmentUniforms, &uniforms, sizeof(uniforms));
}

void OgreGpu::SetMaterial(GpuProgram& program, std::span<const Vec4> values)
{
	Write(*program.fragmentValues, program.material, values.data(), values.size_bytes());
}

static Ogre::SceneBlendFactor FactorOf(eBlend blend)
{
	switch (blend)
	{
	case eBlend::Zero:
		return Ogre::SBF_ZERO;
	case eBlend::One:
		return Ogre::SBF_ONE;
	case eBlend::TargetColor:
		return Ogre::SBF_DEST_COLOUR;
	case eBlend::SourceColor:
		return Ogre::SBF_SOURCE_COLOUR;
	case eBlend::OneMinusTargetColor:
		return Ogre::SBF_ONE_MINUS_DEST_COLOUR;
	case eBlend::SourceAlpha:
		return Ogre::SBF_SOURCE_ALPHA;
	case eBlend::OneMinusSourceColor:
		return Ogre::SBF_ONE_MINUS_SOURCE_COLOUR;
	case eBlend::TargetAlpha:
		return Ogre::SBF_DEST_ALPHA;
	case eBlend::OneMinusTargetAlpha:
		return Ogre::SBF_ONE_MINUS_DEST_ALPHA;
	case eBlend::OneMinusSourceAlpha:
		return Ogre::SBF_ONE_MINUS_SOURCE_ALPHA;
	}
	return Ogre::SBF_ONE;
}

// Applies the whole state unless it is known to be set already.
void OgreGpu::SetState(const GpuState& state)
{
	if (_stateIsKnown && state == _state)
		return;
	Ogre::ColourBlendState blend;
	blend.writeR = blend.writeG = blend.writeB = blend.writeA = state.writesColor;
	blend.sourceFactor = FactorOf(state.source);
	blend.destFactor = FactorOf(state.target);
	// Pictures with transparent parts are drawn into targets, too: there the cover has to add up.
	const bool isOpaque = state.source == eBlend::One && state.target == eBlend::Zero;
	// Alpha is blended apart from color. Opaque drawing replaces it, additive drawing leaves the
	// target's as it is, and the rest adds cover: 0.5 over 0.5 gives 0.5 + 0.5 * 0.5 = 0.75.
	const bool isAdditive = state.target == eBlend::One;
	blend.sourceFactorAlpha = isAdditive ? Ogre::SBF_ZERO : Ogre::SBF_ONE;
	blend.destFactorAlpha = isOpaque ? Ogre::SBF_ZERO : isAdditive ? Ogre::SBF_ONE : Ogre::SBF_ONE_MINUS_SOURCE_ALPHA;
	// Dropping the source's share leaves the target's remainder: 0.5 over 0.5 gives 0.5 * 0.5 =
	// 0.25.
	if (_erasesAlpha)
		blend.sourceFactorAlpha = Ogre::SBF_ZERO;
	_system->setColourBlendState(blend);
	// Our triangles run clockwise when they are seen from the front; OGRE expects the opposite.
	_system->_setCullingMode(state.cull == eCull::None ? Ogre::CULL_NONE
			: state.cull == eCull::Front               ? Ogre::CULL_CLOCKWISE
													   : Ogre::CULL_ANTICLOCKWISE);
	// Equal depths pass, so the same surface can be drawn again on top of itself.
	_system->_setDepthBufferParams(state.testsDepth, state.writesDepth, Ogre::CMPF_LESS_EQUAL);
	_system->_setDepthBias(state.bias, state.bias);
	_state = state;
	_stateIsKnown = true;
}

void OgreGpu::SetErasesAlpha(bool erases)
{
	_erasesAlpha = erases;
	// The flag is not part of GpuState, so the comparison in SetState would miss the change.
	_stateIsKnown = false;
}

void OgreGpu::Draw(const GpuGeometry& geometry, std::uint32_t firstIndex, std::uint32_t indexCount)
{
	if (_program == nullptr || _program->isBroken || geometry._vertices->vertexCount == 0)
		return;
	// Sent with each draw, because SetUniforms and SetMaterial change just the copy in memory.
	_system->bindGpuProgramParameters(Ogre::GPT_VERTEX_PROGRAM, _program->vertexValues, Ogre::GPV_ALL);
	_system->bindGpuProgramParameters(Ogre::GPT_FRAGMENT_PROGRAM, _program->fragmentValues, Ogre::GPV_ALL);
	// The range is written into the geometry's own index data right before it is used, so one
	// geometry can serve many draws with different ranges.
	Ogre::IndexData& indices = const_cast<Ogre::IndexData&>(geometry._indices);
	indices.indexStart = firstIndex;
	indices.indexCount = indexCount;
	Ogre::RenderOperation operation;
	operation.vertexData = geometry._vertices.get();
	operation.indexData = &indices;
	_system->_render(operation);
}

void OgreGpu::StartWork()
{
	glFlush(); // OGRE has no word for it
}

// Textures

/// What a texture or mesh has on this GPU. It may still hold something from a GPU that is gone.
template <class T>
T& OgreGpu::ThingOf(DeviceDataPtr& device)
{
	// The cast relies on a slot holding the same kind of thing each time. Replacing a thing
	// destroys the old one, which takes itself off its former GPU if that still exists.
	if (device == nullptr || static_cast<T&>(*device)._gpu != this)
		device = std::make_unique<T>(*this);
	return static_cast<T&>(*device);
}

GpuTexture& OgreGpu::DeviceTextureOf(const Texture& texture)
{
	GpuTexture& device = ThingOf<GpuTexture>(texture.device);
	// Plain textures go through Upload each time, which returns early if nothing has changed.
	// Targets get their contents by drawing and pass through it once, to be created.
	if (device.texture == nullptr || !texture.IsRenderTarget())
		Upload(texture, device);
	return device;
}

// Also describes the pixels in memory during Upload, so they have to be laid out in the same
// format.
static Ogre::PixelFormat FormatOf(const Texture& texture)
{
	switch (texture.Format())
	{
	case ePixelFormat::Red8:
		return Ogre::PF_R8;
	case ePixelFormat::Red16:
		return Ogre::PF_FLOAT16_R;
	case ePixelFormat::RgbaHalf:
		return Ogre::PF_FLOAT16_RGBA;
	case ePixelFormat::Depth:
		return Ogre::PF_DEPTH32F;
	case ePixelFormat::Rgba8:
		break;
	}
	return Ogre::PF_BYTE_RGBA;
}

/// Software rendering makes mipmaps by drawing them, which takes many times as long as averaging them here.
static bool HasOwnMipmaps(const Texture& texture)
{
	// Halved needs four bytes per pixel and a side that halves evenly down to 1: 256 by 256
	// qualifies, 300 by 300 and 256 by 128 do not.
	return texture.HasMipmaps() && texture.Format() == ePixelFormat::Rgba8 && !texture.Pixels().empty() &&
		texture.Width() == texture.Height() && std::has_single_bit(static_cast<unsigned>(texture.Width()));
}

/// Averages each square of four pixels, two channels at a time.
static std::vector<std::uint32_t> Halved(const void* pixels, std::size_t side)
{
	// Keeping every second byte leaves each channel 16 bits of room, so the sum of four, at most
	// 1020, cannot spill into its neighbour.
	constexpr std::uint64_t kEverySecondByte = 0x00ff00ff00ff00ff;
	std::vector<std::uint32_t> half(side * side / 4);
	std::uint32_t* next = half.data();
	for (std::size_t y = 0; y < side; y += 2)
		for (std::size_t x = 0; x < side; x += 2)
		{
			std::uint64_t upper, lower; // two pixels each
			const char* at = static_cast<const char*>(pixels) + (y * side + x) * 4;
			std::memcpy(&upper, at, 8);
			std::memcpy(&lower, at + side * 4, 8);
			// Adds the upper and lower rows; the shift by 32 below then adds the right pixel to
			// the left one. The 2 in each lane rounds: 10, 11, 12 and 14 give (47 + 2) >> 2 = 12.
			const std::uint64_t even = (upper & kEverySecondByte) + (lower & kEverySecondByte);
			// The odd bytes are moved down for adding. Shifting left by 6 below divides by four
			// and moves them back up by 8 in one step.
			const std::uint64_t odd = (upper >> 8 & kEverySecondByte) + (lower >> 8 & kEverySecondByte);
			*next++ = static_cast<std::uint32_t>(
				((even + (even >> 32) + 0x00020002) >> 2 & 0x00ff00ff) | ((odd + (odd >> 32) + 0x00020002) << 6 & 0xff00ff00));
		}
	return half;
}

static void UploadMipmaps(const Texture& texture, Ogre::Texture& into)
{
	std::vector<std::uint32_t> pixels;
	for (unsigned level = 1, side = into.getWidth(); level <= into.getNumMipmaps(); ++level, side /= 2)
	{
		// Level 1 is made from the picture, each further one from the level before. The result is
		// a new vector, so the old pixels stay valid while they are read.
		pixels = Halved(level == 1 ? static_cast<const void*>(texture.Pixels().data()) : pixels.data(), side);
		into.getBuffer(0, level)->blitFromMemory(Ogre::PixelBox(side / 2, side / 2, 1, Ogre::PF_BYTE_RGBA, pixels.data()));
	}
}

// Creates the texture if needed, then sends the changed part of its pixels.
void OgreGpu::Upload(const Texture& texture, GpuTexture& device)
{
	const bool isNew = device.texture == nullptr;
	if (isNew)
	{
		const bool isTarget = texture.IsRenderTarget();
		// OGRE makes the mipmaps itself just where UploadMipmaps cannot.
		const int usage = isTarget                            ? Ogre::TU_RENDERTARGET
			: texture.HasMipmaps() && !HasOwnMipmaps(texture) ? Ogre::TU_DYNAMIC | Ogre::TU_AUTOMIPMAP
															  : Ogre::TU_DYNAMIC;
		const unsigned samples = isTarget ? static_cast<unsigned>(static_cast<const RenderTarget&>(texture).Samples()) : 0;
		// Texture names may repeat, so a running number is added. One sample means no
		// multisampling and is passed as 0.
		device.texture = Ogre::TextureManager::getSingleton().createManual(texture.Name() + "#" + std::to_string(_nextName++),
			Group(), Ogre::TEX_TYPE_2D, static_cast<unsigned>(texture.Width()), static_cast<unsigned>(texture.Height()),
			texture.HasMipmaps() ? Ogre::MIP_UNLIMITED : 0, FormatOf(texture), usage, nullptr, false, samples > 1 ? samples : 0);
		if (isTarget)
		{
			Ogre::RenderTarget* target = device.texture->getBuffer()->getRenderTarget();
			target->setAutoUpdated(false);
			target->setDepthBufferPool(static_cast<const RenderTarget&>(texture).HasDepth() ? Ogre::DepthBuffer::POOL_DEFAULT
																							: Ogre::DepthBuffer::POOL_NO_DEPTH);
			device.viewport = target->addViewport(nullptr);
		}
	}
	Texture::Area area = texture.TakeChanged();
	if (isNew)
		area = { 0, 0, texture.Width(), texture.Height() };
	// A target without pixels of its own ends here, created but with its version unchanged.
	if (area.IsEmpty() || texture.Pixels().empty())
		return;
	++device.version;
	// Right and bottom lie just outside: x = 10 with a width of 5 covers 10 to 15.
	const Ogre::Box part(static_cast<unsigned>(area.x), static_cast<unsigned>(area.y), static_cast<unsigned>(area.x + area.width),
		static_cast<unsigned>(area.y + area.height));
	// Describes the whole picture, so that the part cut from it keeps the full row length between
	// its rows.
	Ogre::PixelBox pixels(static_cast<unsigned>(texture.Width()), static_cast<unsigned>(texture.Height()), 1, FormatOf(texture),
		const_cast<std::uint8_t*>(texture.Pixels().data()));
	device.texture->getBuffer()->blitFromMemory(pixels.getSubVolume(part), part);
	// The smaller levels are rebuilt from the whole picture even if a part has changed, so this
	// has to come before the pixels are released.
	if (HasOwnMipmaps(texture))
		UploadMipmaps(texture, *device.texture);
	texture.ReleasePixels();
	// The upload has bound it to whichever unit was active, where a draw may have put its first texture already.
	for (std::size_t unit = 0; unit < std::size(_pictures); ++unit)
		if (_pictures[unit] != nullptr)
			_system->_setTexture(unit, true, _pictures[unit]->texture);
}

Ogre::Sampler& OgreGpu::SamplerOf(const Texture& texture)
{
	const bool isDepth = texture.Format() == ePixelFormat::Depth;
	const bool isCompared = isDepth && texture.IsSmooth(); // as a shadow map is
	// Three flags give 0 to 7, for example 3 for repeating and smooth without mipmaps. Depth
	// textures take 8, or 9 when compared, which fills the ten slots.
	const int kind = isDepth ? 8 + isCompared : texture.IsRepeating() | texture.IsSmooth() << 1 | texture.HasMipmaps() << 2;
	Ogre::SamplerPtr& sampler = _samplers[kind];
	if (sampler != nullptr)
		return *sampler;
	sampler = Ogre::TextureManager::getSingleton().createSampler();
	sampler->setAddressingMode(texture.IsRepeating() ? Ogre::TAM_WRAP : Ogre::TAM_CLAMP);
	const Ogre::FilterOptions filter = texture.IsSmooth() ? Ogre::FO_LINEAR : Ogre::FO_POINT;
	sampler->setFiltering(filter, filter, texture.HasMipmaps() ? Ogre::FO_POINT : Ogre::FO_NONE);
	sampler->setCompareEnabled(isCompared);
	// A compared lookup passes where the shader's reference depth is no farther than the stored
	// one.
	sampler->setCompareFunction(Ogre::CMPF_LESS_EQUAL);
	return *sampler;
}

// The unit has to be from 0 to 15, the size of _pictures.
void OgreGpu::SetPicture(int unit, const Texture& texture)
{
	// Comes before the check because it may upload, and an upload binds again what _pictures
	// lists.
	GpuTexture& device = DeviceTextureOf(texture);
	Ogre::Sampler& sampler = SamplerOf(texture);
	if (_pictures[unit] == &device && device.sampler == &sampler)
		return;
	_pictures[unit] = &device;
	device.sampler = &sampler;
	_system->_setTexture(static_cast<std::size_t>(unit), true, device.texture);
	_system->_setSampler(static_cast<std::size_t>(unit), sampler);
}

// Geometry

static void Declare(Ogre::VertexData& vertices, int stream, std::size_t offset, Ogre::VertexElementType type,
	Ogre::VertexElementSemantic meaning, int index = 0)
{
	// The index tells elements with the same meaning apart, such as the two texture coordinates of
	// a canvas vertex.
	vertices.vertexDeclaration->addElement(
		static_cast<unsigned short>(stream), offset, type, meaning, static_cast<unsigned short>(index));
}

// Two streams: what bends with bones, and what never does.
struct FixedVertex
{
	Vec2 uv;
	std::uint32_t color;
};

static void DeclareMesh(Ogre::VertexData& vertices)
{
	Declare(vertices, 0, offsetof(SkinnedRenderer::SkinVertex, position), Ogre::VET_FLOAT3, Ogre::VES_POSITION);
	Declare(vertices, 0, offsetof(SkinnedRenderer::SkinVertex, normal), Ogre::VET_FLOAT3, Ogre::VES_NORMAL);
	Declare(vertices, 1, offsetof(FixedVertex, uv), Ogre::VET_FLOAT2, Ogre::VES_TEXTURE_COORDINATES);
	Declare(vertices, 1, offsetof(FixedVertex, color), Ogre::VET_UBYTE4_NORM, Ogre::VES_DIFFUSE);
}

GpuGeometry& OgreGpu::GeometryOf(const Mesh& mesh)
{
	GpuGeometry& geometry = ThingOf<GpuGeometry>(mesh.device);
	// A filled declaration marks a mesh that has been uploaded, so its data is read once for each
	// GPU thing.
	if (geometry._vertices->vertexDeclaration->getElementCount() != 0)
		return geometry;
	DeclareMesh(*geometry._vertices);
	std::vector<SkinnedRenderer::SkinVertex> moving;
	std::vector<FixedVertex> fixed;
	for (const ModelVertex& vertex : mesh.Data().vertices)
	{
		moving.push_back({ vertex.position, vertex.normal });
		fixed.push_back({ vertex.uv, vertex.color });
	}
	geometry.SetVertices(0, moving.data(), moving.size(), sizeof(moving[0]), false);
	geometry.SetVertices(1, fixed.data(), fixed.size(), sizeof(fixed[0]), false);
	geometry.SetIndices(mesh.Data().indices, false);
	return geometry;
}

GpuGeometry& OgreGpu::GeometryOf(const Mesh& mesh, const SkinnedRenderer& skin)
{
	// Makes sure that the buffers shared below exist.
	const GpuGeometry& shared = GeometryOf(mesh);
	GpuGeometry& geometry = ThingOf<GpuGeometry>(skin.device);
	if (geometry._vertices->vertexDeclaration->getElementCount() == 0)
		DeclareMesh(*geometry._vertices);
	// The version starts at ~0u, so that the first call fills the geometry. Later calls return
	// here until the skin's version changes, and the shared buffers stay as they were, too.
	if (geometry.version == skin.SkinVersion())
		return geometry;
	// Just positions and normals are uploaded for each pose; texture coordinates, colors and
	// indices come from the mesh.
	geometry.SetVertices(0, skin.Skin().data(), skin.Skin().size(), sizeof(SkinnedRenderer::SkinVertex), true);
	geometry.ShareStream(1, shared);
	geometry.ShareIndices(shared);
	geometry.version = skin.SkinVersion();
	return geometry;
}

static void DeclareCanvas(Ogre::VertexData& vertices)
{
	Declare(vertices, 0, offsetof(CanvasVertex, position), Ogre::VET_FLOAT3, Ogre::VES_POSITION);
	Declare(vertices, 0, offsetof(CanvasVertex, uv), Ogre::VET_FLOAT2, Ogre::VES_TEXTURE_COORDINATES);
	Declare(vertices, 0, offsetof(CanvasVertex, color), Ogre::VET_UBYTE4_NORM, Ogre::VES_DIFFUSE);
	Declare(vertices, 0, offsetof(CanvasVertex, mask), Ogre::VET_FLOAT2, Ogre::VES_TEXTURE_COORDINATES, 1);
}

GpuGeometry& OgreGpu::GeometryOf(const CanvasCallData& call)
{
	GpuGeometry& geometry = ThingOf<GpuGeometry>(call.device);
	if (geometry.version == call.version)
		return geometry;
	SetDynamicGeometry(geometry, call.vertices, call.indices);
	geometry.version = call.version;
	return geometry;
}

void OgreGpu::SetDynamicGeometry(
	GpuGeometry& geometry, std::span<const CanvasVertex> vertices, std::span<const std::uint32_t> indices)
{
	// Declared once, since adding the elements again on each call would pile them up.
	if (geometry._vertices->vertexDeclaration->getElementCount() == 0)
		DeclareCanvas(*geometry._vertices);
	geometry.SetVertices(0, vertices.data(), vertices.size(), sizeof(CanvasVertex), true);
	geometry.SetIndices(indices, true);
}

void OgreGpu::Copy(const Texture& from, const Texture& into)
{
	DeviceTextureOf(into).texture->getBuffer()->blit(DeviceTextureOf(from).texture->getBuffer());
}

// The size of the second texture decides how much is read, starting at the top left corner, so it
// must not be larger than the source.
void OgreGpu::Read(const Texture* target, Texture& into)
{
	Ogre::RenderTarget* source = target != nullptr ? DeviceTextureOf(*target).viewport->getTarget() : _window;
	// Four bytes per pixel: 64 by 32 takes 8192.
	std::vector<std::uint8_t> pixels(static_cast<std::size_t>(into.Width()) * into.Height() * 4);
	const Ogre::Box area(0, 0, static_cast<unsigned>(into.Width()), static_cast<unsigned>(into.Height()));
	source->copyContentsToMemory(area, Ogre::PixelBox(area, Ogre::PF_BYTE_RGBA, pixels.data()));
	into.SetPixels(pixels);
}
