/*
 * Builds the state machine that AnimationController plays, either from a bare list of clips or
 * from XML. ReadController takes the layers one by one; ReadLayer collects all states and triggers
 * of a layer and only then checks the names they mention, so a state may name one that stands
 * further down. States share their clips with the controller's own list.
 */
#include "engine/animation/Controller.h"

#include "engine/animation/XmlText.h"

int ControllerLayer::FindState(std::string_view state) const
{
	// Of several states with the same name the first is found.
	for (std::size_t i = 0; i < states.size(); ++i)
		if (states[i].name == state)
			return static_cast<int>(i);
	return -1;
}

ControllerPtr MakeController(std::vector<ClipPtr> clips)
{
	const auto controller = std::make_shared<Controller>();
	ControllerLayer& layer = controller->layers.emplace_back();
	layer.name = "Body";
	for (const ClipPtr& clip : clips)
		layer.states.push_back({ clip->name, clip });
	// Has to come before the list is moved away below. Without clips the start stays empty.
	if (!clips.empty())
		layer.start = clips[0]->name;
	controller->clips = std::move(clips);
	return controller;
}

static ControllerState ReadState(const XmlText& text, const pugi::xml_node& node, const std::vector<ClipPtr>& clips)
{
	text.Allow(node, { "name", "clip", "speed", "next", "fade" });
	ControllerState state;
	state.name = node.attribute("name").value();
	const std::string_view clip = node.attribute("clip").as_string(state.name.c_str());
	// The loop runs to the end, so of several clips with the same name the last one counts.
	for (const ClipPtr& known : clips)
		if (known->name == clip)
			state.clip = known;
	if (state.clip == nullptr)
	{
		// The message lists the known clips, so that a misspelt name can be put right from it
		// alone.
		std::string names;
		for (const ClipPtr& known : clips)
			names.append(names.empty() ? "" : ", ").append(known->name);
		text.Fail(node, "there is no clip '" + std::string(clip) + "'. There are: " + names + ".");
	}
	state.speed = text.ReadFloat(node, "speed", 1);
	state.next = node.attribute("next").value();
	// The field's own initial value, 0.15, is the default, so it is written down in one place
	// only.
	state.nextFade = text.ReadFloat(node, "fade", state.nextFade);
	return state;
}

static ControllerTrigger ReadTrigger(const XmlText& text, const pugi::xml_node& node)
{
	text.Allow(node, { "name", "from", "to", "fade" });
	ControllerTrigger trigger;
	trigger.name = node.attribute("name").value();
	trigger.from = node.attribute("from").value();
	trigger.to = node.attribute("to").value();
	trigger.fade = text.ReadFloat(node, "fade", trigger.fade);
	return trigger;
}

static void CheckState(const XmlText& text, const pugi::xml_node& node, const ControllerLayer& layer, const std::string& state)
{
	// An empty name passes because it has a meaning of its own: no next state, a trigger from any
	// state, or the start of a layer without states.
	if (!state.empty() && layer.FindState(state) < 0)
		text.Fail(node, "layer '" + layer.name + "' speaks of a state '" + state + "' that it does not have.");
}

static ControllerLayer ReadLayer(const XmlText& text, const pugi::xml_node& node, const std::vector<ClipPtr>& clips)
{
	text.Allow(node, { "name", "weight", "start" });
	ControllerLayer layer;
	layer.name = node.attribute("name").value();
	layer.weight = text.ReadFloat(node, "weight", 1);
	for (const pugi::xml_node& state : node.children("state"))
		layer.states.push_back(ReadState(text, state, clips));
	for (const pugi::xml_node& trigger : node.children("trigger"))
		layer.triggers.push_back(ReadTrigger(text, trigger));
	// Needs the states to be read already, since the first of them is the default.
	layer.start = node.attribute("start").as_string(layer.states.empty() ? "" : layer.states[0].name.c_str());

	CheckState(text, node, layer, layer.start);
	for (const ControllerState& state : layer.states)
		CheckState(text, node, layer, state.next);
	for (const ControllerTrigger& trigger : layer.triggers)
	{
		CheckState(text, node, layer, trigger.from);
		CheckState(text, node, layer, trigger.to);
	}
	return layer;
}

ControllerPtr ReadController(std::string_view file, std::vector<ClipPtr> clips)
{
	const XmlText text(file);
	const auto controller = std::make_shared<Controller>();
	for (const pugi::xml_node& node : text.Root().children("layer"))
		controller->layers.push_back(ReadLayer(text, node, clips));
	// Moved only now, as every layer looks up its clips in this list.
	controller->clips = std::move(clips);
	return controller;
}
