#pragma once

#include "engine/animation/Controller.h"
#include "engine/asset/Clip.h"
#include "engine/scene/World.h"

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

/// The order in which things move within one frame: each stage sees what the one before it did.
enum class eMoveStage
{
	Clips, // clip players and controllers
	Timelines,
	Following, // heads that look at something
	Swinging,  // hair and cloth
	Cameras,   // the main camera takes the place of a virtual one
	Count,
};

/// Base of everything that moves objects after the tasks of a frame and before OnLateFrame.
class Mover : public Component
{
public:
	/// Moves on while game time stands still.
	bool ignoresTimeScale = false;

protected:
	explicit Mover(eMoveStage stage) : _stage(stage) {}

	/// Once a frame while active.
	virtual void Move(float seconds) = 0;
	void OnActivated() override;
	void OnDeactivated() override;

private:
	friend class Animation;
	eMoveStage _stage;
};

/// Lets everything that is animated move once a frame, and reads the files that say how.
class Animation : public Service
{
public:
	/// Gives the text of a file, or nullopt where there is no such file.
	using Source = std::function<std::optional<std::string>(const std::string& address)>;

	explicit Animation(World& world);

	/// Where clips, controllers and timelines come from.
	void SetSource(Source source);
	std::optional<std::string> Read(const std::string& address) const;

	/// The clips of an .anim file. A missing or damaged one costs one logged line and has none.
	const std::vector<ClipPtr>& Clips(const std::string& address);
	/// A figure's states, from a .controller file that names its clips. Without a good file each clip is a state.
	ControllerPtr LoadController(const std::string& address, const std::vector<ClipPtr>& clips) const;
	/// Forgets what was read, since a patch may have replaced it. Clips that play go on.
	void Drop() { _files.clear(); }

	void Run(ePhase phase) override;

private:
	friend class Mover;

	World& _world;
	Source _source;
	std::map<std::string, std::vector<ClipPtr>> _files;
	std::vector<Mover*> _movers[static_cast<int>(eMoveStage::Count)]; // a hole for each that left while they are walked
};

/// Calls an event's operation on the object or the nearest above that has it, and turns its text into what that takes.
/// False when nobody has it.
bool CallEvent(const Object& from, const ClipEvent& event);
