#include "engine/render/CardClock.h"

// OGRE knows no clock of the card, so this speaks to it directly.
#define GL_GLEXT_PROTOTYPES
#include <GL/gl.h>
#include <GL/glext.h>

CardClock::CardClock()
{
	glGenQueries(kQueries, _queries);
}

CardClock::~CardClock()
{
	glDeleteQueries(kQueries, _queries);
}

void CardClock::Begin()
{
	End();	// an error may have cut the last frame short
	TakeFinished();
	// A card that is so far behind is measured again when it has caught up.
	_isRunning = _begun - _taken < kQueries;
	if (_isRunning)
		glBeginQuery(GL_TIME_ELAPSED, _queries[_begun++ % kQueries]);
}

void CardClock::End()
{
	if (_isRunning)
		glEndQuery(GL_TIME_ELAPSED);
	_isRunning = false;
}

void CardClock::TakeFinished()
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
