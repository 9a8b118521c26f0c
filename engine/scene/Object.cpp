/*
 * Keeps the tree of objects and carries changes of pose, activity and life through it. Activity
 * flows down from parent to child; matrices are marked old on the way down and worked out on
 * demand on the way up. Hooks may change the tree while it is being walked, so the loops that
 * switch or tear down components check their place after each call. What is destroyed or removed
 * passes to lists of the World instead of being freed on the spot.
 */
#include "engine/scene/Object.h"

#include "engine/scene/World.h"

#include <algorithm>
#include <stdexcept>

Object::Object(World& world, std::string name) : _world(world), _name(std::move(name)) {}

Object::~Object()
{
	// Components go with their own pointers. The parent's list is not touched, so an object must
	// be detached before it is deleted, unless its parent is going too.
	for (Object* child : _children)
		delete child;
}

std::string Object::Path() const
{
	const Object* parent = Parent();
	// Parent() hides the scene's root, so the recursion ends one step below it and the root's name
	// stays out of the path.
	return parent != nullptr ? parent->Path() + "/" + _name : _name;
}

Object* Object::Parent() const { return _parent != nullptr && !_parent->_isSceneRoot ? _parent : nullptr; }

void Object::SetParent(Object* parent)
{
	// Read before the move, because all three depend on the parent that is about to change.
	const Vec3 position = Position();
	const Quat rotation = Rotation();
	const Vec3 scale = Scale();
	if (!MoveBelow(parent))
		return;
	SetPosition(position);
	SetRotation(rotation);
	const Vec3 parentScale = _parent->Scale();
	// World scale is the product of local scales: an object of scale 6 below a parent of scale 2
	// gets 3. A parent flattened to 0 cannot be divided by, so that axis becomes 0.
	SetLocalScale({ parentScale.x != 0 ? scale.x / parentScale.x : 0, parentScale.y != 0 ? scale.y / parentScale.y : 0,
		parentScale.z != 0 ? scale.z / parentScale.z : 0 });
	// Comes last, so that hooks find the object in its final place.
	UpdateActive();
}

void Object::SetParentLocally(Object* parent)
{
	if (MoveBelow(parent))
		UpdateActive();
}

bool Object::MoveBelow(Object* parent)
{
	// Null stands for the open scene. IsBelow counts the object itself as well, so going below
	// itself or one of its descendants is refused and the tree cannot close into a ring.
	Object& next = parent != nullptr ? *parent : *_world._scene;
	// Roots of scenes stay where they are, and so do copies that are not complete yet.
	if (_parent == nullptr || &next == _parent || _destroyed || next._destroyed || next.IsBelow(*this))
		return false;
	Detach();
	Attach(next);
	return true;
}

std::size_t Object::SiblingIndex() const
{
	if (_parent == nullptr)
		return 0;
	const auto& siblings = _parent->_children;
	return static_cast<std::size_t>(std::find(siblings.begin(), siblings.end(), this) - siblings.begin());
}

void Object::SetSiblingIndex(std::size_t index)
{
	if (_parent == nullptr)
		return;
	auto& siblings = _parent->_children;
	siblings.erase(siblings.begin() + static_cast<std::ptrdiff_t>(SiblingIndex()));
	// The index counts without the object, which has just been taken out: in A, B, C, moving A to
	// 2 gives B, C, A. Larger numbers also mean the end.
	siblings.insert(siblings.begin() + static_cast<std::ptrdiff_t>(std::min(index, siblings.size())), this);
}

bool Object::IsBelow(const Object& other) const
{
	for (const Object* object = this; object != nullptr; object = object->_parent)
		if (object == &other)
			return true;
	return false;
}

Object& Object::AddChild(std::string name)
{
	Object* child = new Object(_world, std::move(name));
	child->_layer = _layer;
	child->Attach(*this);
	// Set directly instead of through UpdateActive: a new child has no components, so there are no
	// hooks to run.
	child->_active = _active;
	child->_destroyed = _destroyed;
	return *child;
}

Object* Object::FindChild(std::string_view path) const
{
	const std::size_t slash = path.find('/');
	const std::string_view name = path.substr(0, slash);
	for (Object* child : _children)
	{
		if (child->_name != name)
			continue;
		if (slash == std::string_view::npos)
			return child;
		// Siblings may share a name. When the rest of the path fails below one of them, the search
		// goes on with the next.
		if (Object* found = child->FindChild(path.substr(slash + 1)))
			return found;
	}
	return nullptr;
}

Object* Object::FindBelow(std::string_view name) const
{
	for (Object* child : _children)
	{
		if (child->_name == name)
			return child;
		if (Object* found = child->FindBelow(name))
			return found;
	}
	return nullptr;
}

Component& Object::Add(const ClassInfo& type)
{
	std::unique_ptr<Component> made = type.Create();
	if (made == nullptr)
		throw std::logic_error("A " + type.Name() + " cannot be made by name: its constructor takes arguments.");
	Component& component = *made;
	Take(std::move(made), type);
	return component;
}

void Object::Take(std::unique_ptr<Component> component, const ClassInfo& type)
{
	Component& taken = *component;
	// Owner and class must be known before Activate, whose hooks may ask for them.
	taken._owner = this;
	taken._class = &type;
	_components.push_back(std::move(component));
	_hasMovedHook |= type.Has(eHook::Moved);
	if (_active)
		_world.Activate(taken);
}

void Object::Remove(Component& component)
{
	const auto place =
		std::find_if(_components.begin(), _components.end(), [&](const auto& own) { return own.get() == &component; });
	if (place == _components.end())
		return;
	_world.Teardown(component);
	// Its hooks may have changed the list.
	const auto now =
		std::find_if(_components.begin(), _components.end(), [&](const auto& own) { return own.get() == &component; });
	if (now == _components.end())
		return;
	// Ownership moves to the World, so a component that removes itself inside its own hook still
	// exists when that hook goes on.
	_world._removed.push_back(std::move(*now));
	_components.erase(now);
}

std::unique_ptr<Object> Object::MakeLoose(World& world, std::string name)
{
	return std::unique_ptr<Object>(new Object(world, std::move(name)));
}

Object& Object::Complete(std::unique_ptr<Object> loose, Object& parent)
{
	Object& object = *loose;
	// The World takes over what was destroyed while loose, so the returned reference does not
	// dangle when this function ends.
	if (object._destroyed)
		object._world._remains.push_back(std::move(loose));
	else
	{
		loose.release()->Attach(parent);
		object.UpdateActive();
	}
	return object;
}

void Object::Attach(Object& parent)
{
	_parent = &parent;
	// The assignment also yields true, which tells Visit to go deeper. Whatever joins a destroyed
	// parent counts as destroyed with its whole tree.
	if (parent._destroyed && !_destroyed)
		Visit([](Object& object) { return object._destroyed = true; });
	parent._children.push_back(this);
	// MarkMoved returns at once for a matrix that is already old, as a new object's is. Clearing
	// the flag first makes sure that the object is queued under its new parent.
	_matrixIsOld = false;
	MarkMoved();
}

void Object::Detach()
{
	// Without a parent, it is the World's list of roots that holds the object.
	std::erase(_parent != nullptr ? _parent->_children : _world._roots, this);
	_parent = nullptr;
}

void Object::SetActive(bool active)
{
	_activeSelf = active;
	UpdateActive();
}

void Object::UpdateActive()
{
	// Without a parent only a scene's root can be active, so a loose object stays inactive and the
	// components it gets are not activated.
	const bool active = _activeSelf && !_destroyed && (_parent != nullptr ? _parent->_active : _isSceneRoot);
	if (active == _active)
		return;
	_active = active;

	// Any hook may add, remove and switch objects, this one included. Whoever is up to date returns at once, so after a
	// change the walk simply begins again.
	for (std::size_t i = 0; i < _components.size() && _active == active; ++i)
	{
		Component& component = *_components[i];
		if (!active)
			_world.Deactivate(component);
		else
			_world.Activate(component);
		// The list has shifted under the index. The largest value wraps to 0 with the loop's ++i,
		// so the walk restarts at the first component. If a hook switched this object back, the
		// nested call has done the work and the loop's condition ends this one.
		if (i >= _components.size() || _components[i].get() != &component)
			i = static_cast<std::size_t>(-1);
	}
	for (std::size_t i = 0; i < _children.size() && _active == active; ++i)
	{
		Object* child = _children[i];
		child->UpdateActive();
		if (i >= _children.size() || _children[i] != child)
			i = static_cast<std::size_t>(-1);
	}
}

// Only notes the object for the World; nothing changes and no hook runs in this call.
void Object::Destroy() { _world._marked.emplace_back(this); }

void Object::DestroyNow()
{
	if (_destroyed)
		return;
	// The whole tree is marked before the first hook runs. From then on a second DestroyNow
	// returns at once and MoveBelow refuses to take anything out of the tree or put it in.
	Visit([](Object& object) { return object._destroyed = true; });
	UpdateActive();
	Teardown();
	if (_parent == nullptr && !_isSceneRoot)
		return; // still being built, and whoever builds it owns it
	Detach();
	// The memory stays until the World clears the list, so a hook that destroyed its own object
	// can still return into it.
	_world._remains.emplace_back(this);
}

void Object::Teardown()
{
	_destroyed = true;
	// As in UpdateActive: a hook may take components away, and who is done is passed over at once.
	for (std::size_t i = 0; i < _components.size(); ++i)
	{
		const Component& component = *_components[i];
		_world.Teardown(*_components[i]);
		if (i >= _components.size() || _components[i].get() != &component)
			i = static_cast<std::size_t>(-1);
	}
	// The size is read again in each round, so a child that a hook adds meanwhile is torn down
	// too.
	for (std::size_t i = 0; i < _children.size(); ++i)
		_children[i]->Teardown();
	// After the hooks of this object and of everything below it.
	Expire();
}

void Object::KeepAcrossScenes() { SetParent(_world._kept); }

void Object::SetLocalPosition(const Vec3& position)
{
	_localPosition = position;
	MarkMoved();
}

void Object::SetLocalRotation(const Quat& rotation)
{
	// Turned a little in each frame for hours, it would grow or shrink by rounding.
	_localRotation = glm::normalize(rotation);
	MarkMoved();
}

void Object::SetLocalScale(const Vec3& scale)
{
	_localScale = scale;
	MarkMoved();
}

void Object::SetLocalPose(const Vec3& position, const Quat& rotation, const Vec3& scale)
{
	_localPosition = position;
	_localRotation = rotation;
	_localScale = scale;
	MarkMoved();
}

void Object::MarkMoved()
{
	// An old matrix means that all below are old and queued already. Moving a parent ten times
	// before anyone reads a matrix therefore walks its tree once.
	if (_matrixIsOld)
		return;
	_matrixIsOld = true;
	_world.QueueMoved(*this);
	for (Object* child : _children)
		child->MarkMoved();
}

const Mat4& Object::WorldMatrix() const
{
	if (!_matrixIsOld)
		return _worldMatrix;
	// Scale multiplies the rotation's columns and the position fills the last one, which gives
	// translation * rotation * scale.
	Mat4 local = glm::mat4_cast(_localRotation);
	local[0] *= _localScale.x;
	local[1] *= _localScale.y;
	local[2] *= _localScale.z;
	local[3] = Vec4(_localPosition, 1);
	// Asking the parent first also renews everything above. A fresh matrix thus never stands below
	// an old one, which MarkMoved relies on.
	_worldMatrix = _parent != nullptr ? _parent->WorldMatrix() * local : local;
	_matrixIsOld = false;
	return _worldMatrix;
}

Quat Object::Rotation() const
{
	// Put together from the local rotations, because the matrix has scale mixed into its columns.
	// Each parent is multiplied from the left, as it acts after its child.
	Quat rotation = _localRotation;
	for (const Object* parent = _parent; parent != nullptr; parent = parent->_parent)
		rotation = parent->_localRotation * rotation;
	return rotation;
}

Vec3 Object::Scale() const
{
	Vec3 scale = _localScale;
	for (const Object* parent = _parent; parent != nullptr; parent = parent->_parent)
		scale *= parent->_localScale;
	return scale;
}

void Object::SetPosition(const Vec3& position) { SetLocalPosition(_parent != nullptr ? _parent->ToLocal(position) : position); }

void Object::SetRotation(const Quat& rotation)
{
	// World rotation is parent * local, so the parent's inverse goes on the left.
	SetLocalRotation(_parent != nullptr ? glm::inverse(_parent->Rotation()) * rotation : rotation);
}

void Object::Turn(const Vec3& axis, float degrees) { SetLocalRotation(_localRotation * AxisAngle(axis, degrees)); }

Vec3 Object::ToWorld(const Vec3& localPoint) const { return Vec3(WorldMatrix() * Vec4(localPoint, 1)); }

Vec3 Object::ToLocal(const Vec3& worldPoint) const { return Vec3(InverseOf(WorldMatrix()) * Vec4(worldPoint, 1)); }

namespace
{
struct Copied
{
	const Referable* from;
	Referable* to;
	const Component* component; // the original, where it is one
};
} // namespace
using Copies = std::vector<Copied>;

// std::less orders pointers to unrelated objects too, where a plain < promises nothing.
static bool IsBefore(const Copied& copied, const Referable* original) { return std::less<>()(copied.from, original); }

static void CopyTree(const Object& from, Object& to, Copies& copies)
{
	to.SetLayer(from.Layer());
	to.SetTag(from.Tag());
	to.SetLocalPose(from.LocalPosition(), from.LocalRotation(), from.LocalScale());
	copies.push_back({ &from, &to, nullptr });
	// Only makes the components and notes the pairs. Fields wait until the whole tree exists,
	// since a wire may lead to an object that is copied later.
	for (const auto& component : from.Components())
		copies.push_back({ component.get(), &to.Add(component->Class()), component.get() });
	for (const Object* child : from.Children())
	{
		Object& copy = to.AddChild(child->Name());
		copy.SetActive(child->IsActiveSelf());
		CopyTree(*child, copy, copies);
	}
}

static void Rewire(void* field, const FieldType& type, const Copies& copies)
{
	if (type.pointee != nullptr)
	{
		// What lies outside the copied tree stays shared.
		const Referable* old = type.pointee(field);
		// A button wired to a label inside the tree gets the label's copy. The search needs the
		// copies sorted by their originals.
		const auto copy = std::lower_bound(copies.begin(), copies.end(), old, &IsBefore);
		if (old != nullptr && copy != copies.end() && copy->from == old)
			type.point(field, copy->to);
	}
	else if (type.element != nullptr && (type.element->pointee != nullptr || type.element->fields != nullptr))
	{
		// Elements are rewired one by one, but only where they are pointers or have fields that
		// may contain some; a list of numbers is skipped.
		for (std::size_t i = 0; i < type.count(field); ++i)
			Rewire(type.at(field, i), *type.element, copies);
	}
	else if (type.fields != nullptr)
	{
		for (const Field& part : type.fields())
			Rewire(part.In(field), *part.type, copies);
	}
}

Object& Object::Clone(Object* parent) const
{
	// Loose until it is complete: it may go below the original itself, and no hook may see half a copy.
	std::unique_ptr<Object> made = MakeLoose(_world, _name + "(Clone)");
	Object& copy = *made;
	Copies copies;
	CopyTree(*this, copy, copies);
	// Sorted only now that the list is complete; Rewire searches it by halves.
	std::sort(copies.begin(), copies.end(), [](const Copied& a, const Copied& b) { return IsBefore(a, b.from); });
	for (const auto& [from, to, original] : copies)
	{
		if (original == nullptr)
			continue;
		Component& component = static_cast<Component&>(*to);
		// Each class lists only its own fields, so the walk goes up through the bases.
		for (const ClassInfo* type = &original->Class(); type != nullptr; type = type->Base())
			for (const Field& field : type->OwnFields())
			{
				field.type->copy(field.In(&component), field.In(original));
				Rewire(field.In(&component), *field.type, copies);
			}
		component._enabled = original->_enabled;
		// An earlier OnCloned may have removed this component already.
		if (!component._dead)
			component.OnCloned(*original);
	}
	// The flag alone is set here; Complete attaches the copy and then runs the hooks.
	copy._activeSelf = _activeSelf;
	Object* beside = parent != nullptr ? parent : _parent;
	return Complete(std::move(made), beside != nullptr ? *beside : *_world._scene);
}
