/*
 * Answers each question about the time, the server's or the client's, from the one field Now, so
 * moving it moves them together.
 */
using KalnCore;

namespace Kaln.Tests;

/// <summary>Stands still until somebody moves it.</summary>
internal sealed class TestClock(DateTime start) : ITimeSource
{
    public DateTime Now = start;
    public Timestamp<Milliseconds, Server> GetServerTime() => Now.ToMillisecondTimestamp<Server>();
    public DateTime GetCurrentTimeUtcAsDateTime<TEnv>() where TEnv : IEnvironment => Now;
    public DateTime GetServerTimeUtcAsDateTime() => Now;
    public DateTime CurrentClientTimeUtc() => Now;
}
