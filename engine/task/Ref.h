#pragma once

#include <concepts>
#include <cstdint>
#include <utility>

/// Base of everything that can be destroyed while somebody still points to it: objects, components, assets.
/// Whoever is not its owner holds a Ref, which reads as null from the moment of destruction on.
class Referable
{
public:
	Referable(const Referable&) = delete;
	Referable& operator=(const Referable&) = delete;

protected:
	Referable() = default;
	~Referable() { Expire(); }

	/// From now on every Ref reads as null, even if the memory lives on until the end of the frame.
	void Expire()
	{
		_expired = true;
		if (_life == nullptr)
			return;
		_life->alive = false;
		Drop(_life);
		_life = nullptr;
	}

private:
	template <class T>
	friend class Ref;

	// Made for the first Ref only: most components are never referred to from outside.
	struct Life
	{
		std::uint32_t holders = 1;
		bool alive = true;
	};

	static void Drop(Life* life)
	{
		if (--life->holders == 0)
			Free(life);
	}
	// Not inline: the compiler cannot count holders, and would warn of uses after the end.
	[[gnu::noinline]] static void Free(Life* life) { delete life; }

	Life* Share() const
	{
		if (_expired)
			return nullptr;
		if (_life == nullptr)
			_life = new Life;
		++_life->holders;
		return _life;
	}

	mutable Life* _life = nullptr;
	bool _expired = false;
};

/// A weak pointer: it never keeps its target alive and never dangles. For the main thread only.
template <class T>
class Ref
{
public:
	Ref() = default;
	Ref(std::nullptr_t) {}
	Ref(T* target) : _life(target != nullptr ? target->Share() : nullptr), _target(_life != nullptr ? target : nullptr) {}
	Ref(T& target) : Ref(&target) {}
	template <class Derived>
	requires(std::derived_from<Derived, T> && !std::same_as<Derived, T>) Ref(const Ref<Derived>& other)
		: Ref(static_cast<T*>(other.Get()))
	{
	}
	Ref(const Ref& other) : _life(other._life), _target(other._target)
	{
		if (_life != nullptr)
			++_life->holders;
	}
	Ref(Ref&& other) noexcept : _life(std::exchange(other._life, nullptr)), _target(std::exchange(other._target, nullptr)) {}
	~Ref()
	{
		if (_life != nullptr)
			Referable::Drop(_life);
	}
	Ref& operator=(Ref other) noexcept
	{
		std::swap(_life, other._life);
		std::swap(_target, other._target);
		return *this;
	}

	T* Get() const { return _life != nullptr && _life->alive ? _target : nullptr; }
	T* operator->() const { return Get(); }
	T& operator*() const { return *Get(); }
	explicit operator bool() const { return Get() != nullptr; }
	friend bool operator==(const Ref& a, const Ref& b) { return a.Get() == b.Get(); }
	friend bool operator==(const Ref& a, const T* b) { return a.Get() == b; }

private:
	Referable::Life* _life = nullptr;
	T* _target = nullptr;
};
