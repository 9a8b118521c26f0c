/*
 * Keeps the active movers in one list for each stage and moves them stage by stage when the world
 * runs the animation phase. Movers enter and leave these lists by being activated and deactivated,
 * which may happen in the middle of a walk. It also reads clips and controllers through a
 * replaceable source, and hands clip events to the objects that can answer them.
 */
#include "engine/animation/Animation.h"

#include "engine/animation/ClipFile.h"
#include "engine/core/Log.h"
#include "engine/task/Fault.h"

#include <algorithm>

void Mover::OnActivated() { GetWorld().Get<Animation>()._movers[static_cast<int>(_stage)].push_back(this); }

void Mover::OnDeactivated()
{
	std::vector<Mover*>& movers = GetWorld().Get<Animation>()._movers[static_cast<int>(_stage)];
	// Erasing here would shift the rest under a running walk: without the second of three, the
	// third would take a place already passed and miss its frame.
	std::replace(movers.begin(), movers.end(), this, static_cast<Mover*>(nullptr));
}

Animation::Animation(World& world) : _world(world) { world.Enter(ePhase::Animation, *this); }

std::optional<std::string> Animation::Read(const std::string& address) const { return _source ? _source(address) : std::nullopt; }

const std::vector<ClipPtr>& Animation::Clips(const std::string& address)
{
	// The entry exists before the file is read, so a failure is remembered as an empty list and
	// logged once until Drop. Map entries stay in place, so the returned reference holds until
	// then too.
	const auto [file, isNew] = _files.try_emplace(address);
	if (!isNew)
		return file->second;
	try
	{
		if (const std::optional<std::string> text = Read(address))
			file->second = ReadClips(*text);
		else
			Log::Error("There is no clip file '" + address + "'.");
	}
	catch (const std::exception& error)
	{
		Log::Error(address + ": " + error.what());
	}
	return file->second;
}

ControllerPtr Animation::LoadController(const std::string& address, const std::vector<ClipPtr>& clips) const
{
	try
	{
		if (const std::optional<std::string> text = Read(address))
			return ReadController(*text, clips);
		Log::Error("There is no controller '" + address + "'.");
	}
	catch (const std::exception& error)
	{
		Log::Error(address + ": " + error.what());
	}
	return MakeController(clips);
}

void Animation::Run(ePhase /*phase*/)
{
	Execution execution(nullptr);
	for (std::vector<Mover*>& movers : _movers)
	{
		// Who comes in from here on moves from the next frame on.
		const std::size_t count = movers.size();
		// Indices, since a push_back during Move may reallocate the vector and would invalidate
		// iterators.
		for (std::size_t i = 0; i < count; ++i)
		{
			Mover* mover = movers[i];
			if (mover == nullptr)
				continue;
			execution.owner = mover;
			// A fault costs only this mover its frame; the others still move.
			try
			{
				mover->Move(mover->ignoresTimeScale ? _world.RealFrameTime() : _world.FrameTime());
			}
			catch (...)
			{
				LogFault("Move", mover, std::current_exception());
			}
		}
		std::erase(movers, nullptr);
	}
}

static Argument ToArgument(const std::string& text, const FieldType* takes)
{
	if (takes == nullptr || text.empty())
		return {};
	if (takes->kind == eFieldKind::Text)
		return text;
	Argument any;
	std::int64_t number = 0; // large enough for every flag, number and enumeration
	// A value is read straight into the argument itself, while the other kinds are read into the
	// number and converted from there.
	void* const place = takes->kind == eFieldKind::Value ? static_cast<void*>(&any) : &number;
	takes->read(place, text);
	return takes->argument(place);
}

bool CallEvent(const Object& from, const ClipEvent& event)
{
	for (const Object* object = &from; object != nullptr; object = object->Parent())
		for (const auto& component : object->Components())
			if (const Operation* operation = component->Class().FindOperation(event.operation))
			{
				// The walk ends with the first component that has the operation, so nothing in the
				// lists is touched after the call.
				operation->call(*component, ToArgument(event.argument, operation->takes));
				return true;
			}
	return false;
}

void Animation::SetSource(Source source) { _source = std::move(source); }
