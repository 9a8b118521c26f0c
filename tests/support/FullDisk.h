/// While it lives, no file can grow beyond what it has now: to whoever writes, the disk is full.
#pragma once

#include <csignal>

#include <sys/resource.h>

class FullDisk
{
public:
	FullDisk()
	{
		::getrlimit(RLIMIT_FSIZE, &_before);
		const rlimit full{ 0, _before.rlim_max };
		::setrlimit(RLIMIT_FSIZE, &full);
	}
	~FullDisk()
	{
		::setrlimit(RLIMIT_FSIZE, &_before);
		std::signal(SIGXFSZ, _handler);
	}
	FullDisk(const FullDisk&) = delete;
	FullDisk& operator=(const FullDisk&) = delete;

private:
	rlimit _before{};
	void (*_handler)(int) = std::signal(SIGXFSZ, SIG_IGN);
};
