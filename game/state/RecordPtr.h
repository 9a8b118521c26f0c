/// One large record of the account, such as the player's school. Always there, and const where the account is const.
///
/// Only who looks into it needs its header: a new field of a school compiles the school, not the whole game.
#pragma once

#include <memory>

template <class T>
class RecordPtr
{
public:
	RecordPtr() : _record(std::make_unique<T>()) {}

	T& operator*() { return *_record; }
	const T& operator*() const { return *_record; }
	T* operator->() { return _record.get(); }
	const T* operator->() const { return _record.get(); }

private:
	std::unique_ptr<T> _record;
};
