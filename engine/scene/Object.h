#pragma once

#include "engine/core/Math.h"
#include "engine/scene/Class.h"
#include "engine/scene/Component.h"
#include "engine/scene/Layers.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

/// A game object, the node of the scene graph: a name, a place, children and components. The world owns it; others hold a Ref.
class Object : public Referable
{
public:
	~Object();

	World& GetWorld() const { return _world; }
	const std::string& Name() const { return _name; }
	void SetName(std::string name) { _name = std::move(name); }
	/// "Lobby/MainPopup/CloseBtn", for messages.
	std::string Path() const;

	// The tree

	/// Null at the top level of a scene.
	Object* Parent() const;
	/// Keeps the pose in the world. No parent means the top level of the open scene.
	void SetParent(Object* parent);
	/// Keeps the local pose instead.
	void SetParentLocally(Object* parent);
	std::size_t ChildCount() const { return _children.size(); }
	Object& Child(std::size_t index) const { return *_children[index]; }
	const std::vector<Object*>& Children() const { return _children; }
	std::size_t SiblingIndex() const;
	void SetSiblingIndex(std::size_t index);
	bool IsBelow(const Object& other) const;

	Object& AddChild(std::string name);
	/// By path from here, "Frame/Title"; inactive ones count.
	Object* FindChild(std::string_view path) const;
	/// The first of that name anywhere below, depth first; inactive ones count.
	Object* FindBelow(std::string_view name) const;

	// Components

	template <class T, class... Arguments>
	T& Add(Arguments&&... arguments)
	{
		std::unique_ptr<Component> made; // one kind of pointer for all classes compiles much faster
		{
			const Component::Building building;
			made.reset(new T(std::forward<Arguments>(arguments)...));
		}
		T& component = static_cast<T&>(*made);
		Take(std::move(made), ClassInfo::Of<T>());
		return component;
	}
	/// Throws for a class that only code can make.
	Component& Add(const ClassInfo& type);
	template <class T>
	T& GetOrAdd()
	{
		T* found = Find<T>();
		return found != nullptr ? *found : Add<T>();
	}
	/// The first of that class on this object.
	template <class T>
	T* Find() const
	{
		for (const auto& component : _components)
			if (T* found = dynamic_cast<T*>(component.get()))
				return found;
		return nullptr;
	}
	/// On this object or below it, depth first in the order of the children; only what is active, or all.
	template <class T>
	T* FindInTree(bool withInactive = false) const
	{
		if (!withInactive && !_active)
			return nullptr;
		if (T* found = Find<T>())
			return found;
		for (const Object* child : _children)
			if (T* found = child->FindInTree<T>(withInactive))
				return found;
		return nullptr;
	}
	template <class T>
	std::vector<T*> FindAllInTree(bool withInactive = false) const
	{
		std::vector<T*> found;
		Visit([&](Object& object) {
			if (!withInactive && !object._active)
				return false;
			for (const auto& component : object._components)
				if (T* match = dynamic_cast<T*>(component.get()))
					found.push_back(match);
			return true;
		});
		return found;
	}
	/// On this object or the nearest parent that has one.
	template <class T>
	T* FindAbove() const
	{
		for (const Object* object = this; object != nullptr; object = object->_parent)
			if (T* found = object->Find<T>())
				return found;
		return nullptr;
	}
	const std::vector<std::unique_ptr<Component>>& Components() const { return _components; }
	void Remove(Component& component);

	/// Calls the visitor for this object and all below it; where it returns false, it goes no deeper.
	template <class Visitor>
	void Visit(const Visitor& visitor) const
	{
		if (!visitor(const_cast<Object&>(*this)))
			return;
		for (std::size_t i = 0; i < _children.size(); ++i)
			_children[i]->Visit(visitor);
	}

	// Life

	/// Runs the hooks of everything below before it returns.
	void SetActive(bool active);
	bool IsActiveSelf() const { return _activeSelf; }
	/// Itself and all its parents.
	bool IsActive() const { return _active; }
	/// At the end of this frame.
	void Destroy();
	/// Now: its hooks run in the call, and every Ref reads as null. Safe inside its own hooks and tasks.
	void DestroyNow();
	bool IsDestroyed() const { return _destroyed; }
	/// A copy with all components, fields and wires; its name ends in "(Clone)". No parent means beside the original.
	Object& Clone(Object* parent = nullptr) const;
	/// Lives on when the scene changes.
	void KeepAcrossScenes();

	int Layer() const { return _layer; }
	/// This object only; ChangeLayer takes along what is below.
	void SetLayer(int layer) { _layer = layer; }
	void SetLayer(eLayer layer) { _layer = static_cast<int>(layer); }
	const std::string& Tag() const { return _tag; }
	void SetTag(std::string tag) { _tag = std::move(tag); }

	// Place

	const Vec3& LocalPosition() const { return _localPosition; }
	const Quat& LocalRotation() const { return _localRotation; }
	const Vec3& LocalScale() const { return _localScale; }
	Vec3 LocalEuler() const { return ToEuler(_localRotation); }
	void SetLocalPosition(const Vec3& position);
	void SetLocalRotation(const Quat& rotation);
	void SetLocalEuler(const Vec3& degrees) { SetLocalRotation(FromEuler(degrees)); }
	void SetLocalScale(const Vec3& scale);
	/// Position, rotation and scale in one go.
	void SetLocalPose(const Vec3& position, const Quat& rotation, const Vec3& scale);
	void ResetLocalPose() { SetLocalPose(Vec3(0), Quat(1, 0, 0, 0), Vec3(1)); }

	const Mat4& WorldMatrix() const;
	Vec3 Position() const { return Vec3(WorldMatrix()[3]); }
	Quat Rotation() const;
	/// Exact unless a parent is both turned and scaled unevenly.
	Vec3 Scale() const;
	void SetPosition(const Vec3& position);
	void SetRotation(const Quat& rotation);
	Vec3 Forward() const { return Rotation() * kForward; }
	Vec3 Right() const { return Rotation() * kRight; }
	Vec3 Up() const { return Rotation() * kUp; }
	void SetForward(const Vec3& direction) { SetRotation(LookRotation(direction)); }
	void LookAt(const Vec3& point) { SetForward(point - Position()); }
	/// About an axis of its own.
	void Turn(const Vec3& axis, float degrees);
	Vec3 ToWorld(const Vec3& localPoint) const;
	Vec3 ToLocal(const Vec3& worldPoint) const;

private:
	friend class World;
	friend class Component;
	friend class Template;

	Object(World& world, std::string name);

	void Take(std::unique_ptr<Component> component, const ClassInfo& type);
	/// Takes no part in any scene before it is attached.
	static std::unique_ptr<Object> MakeLoose(World& world, std::string name);
	/// Puts it into its place, where its hooks run. A hook of the building may have destroyed it already.
	static Object& Complete(std::unique_ptr<Object> loose, Object& parent);
	void Attach(Object& parent);
	void Detach();
	/// False where it cannot go there.
	bool MoveBelow(Object* parent);
	/// Brings the tree below in line with the flags, hooks included.
	void UpdateActive();
	void MarkMoved();
	void Teardown();

	World& _world;
	std::string _name;
	std::string _tag;
	Object* _parent = nullptr;
	std::vector<Object*> _children;
	std::vector<std::unique_ptr<Component>> _components;

	Vec3 _localPosition{ 0 };
	Quat _localRotation{ 1, 0, 0, 0 };
	Vec3 _localScale{ 1 };
	mutable Mat4 _worldMatrix{ 1 };

	int _layer = 0;
	bool _activeSelf = true;
	bool _active = false;
	bool _destroyed = false;
	bool _isSceneRoot = false;
	bool _hasMovedHook = false;
	bool _inMovedList = false;
	mutable bool _matrixIsOld = true; // then those of all below are old as well
};
