/*
 * Makes a live copy of a template. Objects come first, then their components with values copied
 * from each part's model, then the pointers between them. Only when all of that is in place are
 * the components told that they are loaded, and the loose tree is completed below the parent or
 * the scene.
 */
#include "engine/scene/Template.h"

#include "engine/scene/World.h"

Object& Template::Build(World& world, Object* parent) const
{
	std::vector<Object*> objects;
	objects.reserve(_nodes.size());
	std::vector<Component*> components;
	components.reserve(_parts.size());

	// Loose until it is complete, so no hook sees half a screen.
	std::unique_ptr<Object> root = Object::MakeLoose(world, _nodes[0].name + "(Clone)");
	Object& above = parent != nullptr ? *parent : *world._scene;
	root->_layer = above._layer;
	for (const Node& node : _nodes)
	{
		Object& object = node.parent < 0 ? *root : objects[static_cast<std::size_t>(node.parent)]->AddChild(node.name);
		objects.push_back(&object);
		if (node.layer >= 0)
			object._layer = node.layer;
		if (!node.tag.empty())
			object._tag = node.tag;
		object._activeSelf = node.active;
		if (node.hasPose)
			object.SetLocalPose(node.position, node.rotation, node.scale);
	}
	for (const Part& part : _parts)
	{
		std::unique_ptr<Component> made = part.type->Create();
		Component& component = *made;
		components.push_back(&component);
		for (const Field* field : part.written)
			field->type->copy(field->In(&component), field->In(part.model.get()));
		component.SetEnabled(part.enabled);
		objects[part.node]->Take(std::move(made), *part.type);
	}
	// Wires wait for both loops above, because a field may point to an object or component that
	// comes later in the lists. From the component, offsets and list elements lead to the field
	// itself.
	for (const Wire& wire : _wires)
	{
		void* place = components[wire.part];
		for (const Step& step : wire.steps)
		{
			place = static_cast<char*>(place) + step.offset;
			if (step.list != nullptr)
				place = step.list->at(place, step.index);
		}
		if (wire.type->kind == eFieldKind::Object)
			wire.type->point(place, objects[wire.target]);
		else
			wire.type->point(place, components[wire.target]);
	}
	for (Component* component : components)
		world.TellLoaded(*component);

	return Object::Complete(std::move(root), above);
}
