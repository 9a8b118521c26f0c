#include "engine/render/GpuClock.h"

// OGRE has no GPU timer queries, so this calls OpenGL directly.
#define GL_GLEXT_PROTOTYPES
#include <GL/gl.h>
#include <GL/glext.h>

GpuClock::GpuClock() { glGenQueries(kQueries, _queries); }

GpuClock::~GpuClock() { glDeleteQueries(kQueries, _queries); }

void GpuClock::Begin()
{
	End(); // an error may have cut the last frame short
	TakeFinished();
	// A GPU that is so far behind is measured again when it has caught up.
	_isRunning = _begun - _taken < kQueries;
	if (_isRunning)
		glBeginQuery(GL_TIME_ELAPSED, _queries[_begun++ % kQueries]);
}

void GpuClock::End()
{
	if (_isRunning)
		glEndQuery(GL_TIME_ELAPSED);
	_isRunning = false;
}

void GpuClock::TakeFinished()
{
	for (; _taken != _begun; ++_taken)
	{
		const unsigned query = _queries[_taken % kQueries];
		GLuint isFinished = 0;
		glGetQueryObjectuiv(query, GL_QUERY_RESULT_AVAILABLE, &isFinished);
		if (isFinished == 0)
			return;
		GLuint64 nanoseconds = 0;
		glGetQueryObjectui64v(query, GL_QUERY_RESULT, &nanoseconds);
		_milliseconds = static_cast<float>(static_cast<double>(nanoseconds) / 1e6);
	}
}
