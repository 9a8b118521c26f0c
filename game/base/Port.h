/// Base of a port that nobody has to implement, such as the HUD of a battle: `class BattleHud : public Port<BattleHud>`. What
/// lies below calls it through `Find()`, and does without it where that gives null. A port that must be there is a Singleton.
#pragma once

template <class T>
class Port
{
public:
	/// Null while nobody has installed one.
	static T* Find() { return _current; }

	Port(const Port&) = delete;
	Port& operator=(const Port&) = delete;

protected:
	Port() = default;
	~Port() { Uninstall(); }
	void Install() { _current = static_cast<T*>(this); }
	void Uninstall()
	{
		if (_current == this) // the next scene's may have come already
			_current = nullptr;
	}

private:
	inline static T* _current = nullptr;
};
