#pragma once

#include "engine/asset/Clip.h"

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

// An animation state machine, what a figure can do: named states, each with a clip, in one or more layers. AnimationController
// plays it.
//
//	<controller>
//	  <layer name="Body" start="Idle01">
//	    <state name="Idle01"/>                                    the clip has the state's name
//	    <state name="Run" clip="Run_Sword" speed="1.2"/>
//	    <state name="HitS01" next="Idle01" fade="0.15"/>          goes on by itself when its clip ends
//	    <trigger name="AniTrigger" from="WinIdle" to="Win" fade="0.15"/>    without from: in every state
//	  </layer>
//	  <layer name="Face" weight="1"> ... </layer>
//	</controller>

struct ControllerState
{
	std::string name;
	ClipPtr clip;
	float speed = 1;
	std::string next;       // empty: the last moment stays
	float nextFade = 0.15f; // seconds
};

/// A transition that a trigger sets off.
struct ControllerTrigger
{
	std::string name;
	std::string from; // empty: any state
	std::string to;
	float fade = 0.15f; // seconds
};

/// Upper layers move only what their clips touch, on top of the layers below.
struct ControllerLayer
{
	std::string name;
	float weight = 1;
	std::string start;
	std::vector<ControllerState> states;
	std::vector<ControllerTrigger> triggers;

	/// -1 when there is no such state.
	int FindState(std::string_view state) const;
};

struct Controller
{
	std::vector<ClipPtr> clips; // in the order of the model or file
	std::vector<ControllerLayer> layers;
};

using ControllerPtr = std::shared_ptr<const Controller>;

/// One layer with a state for each clip; it starts with the first.
ControllerPtr MakeController(std::vector<ClipPtr> clips);

/// Reads the XML above; the clips are those of a model. Throws a std::runtime_error with the line and the cure.
ControllerPtr ReadController(std::string_view text, std::vector<ClipPtr> clips);
