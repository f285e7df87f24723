/*
 * Stands between a client and a real transport and spoils part of the traffic, and supplies random
 * numbers that can be repeated. BadLine rolls the fate and the delay of a call when it is sent,
 * and Call acts on them while it is polled.
 */
using KalnClient;
using KalnCore;
using KalnMeta;

namespace Kaln.Tests;

/// <summary>Loses requests and answers, brings them late or twice, and refuses them.</summary>
internal sealed class BadLine(IServerTransport to, Random fate) : IServerTransport
{
    public IMessageSocket OpenSocket(string url, IReadOnlyDictionary<string, string> headers) => to.OpenSocket(url, headers);

    public ITransportCall Send(TransportRequest request)
    {
        // Of eight fates, 0 and 1 never reach the other side, 2 reaches it but loses the answer, 3
        // sends twice and returns the second answer, 4 cuts the body in half, and 5 to 7 do no
        // harm.
        var kind = fate.Next(8);
        return new Call(() =>
        {
            if (kind == 0) return TransportAnswer.Unreachable;
            if (kind == 1) return new(500, []);
            var answer = to.Send(request).TakeAnswer()!;
            return kind switch
            {
                2 => TransportAnswer.Late,
                3 => to.Send(request).TakeAnswer()!,
                4 => new(200, answer.Body[..(answer.Body.Length / 2)]),
                _ => answer,
            };
        }, fate.Next(5));
    }

    private sealed class Call(Func<TransportAnswer> take, int wait) : ITransportCall
    {
        private TransportAnswer? _answer;
        private int _steps = -1;

        /// <summary>On the way there and back again.</summary>
        public TransportAnswer? TakeAnswer()
        {
            // The wait is counted down twice, before and after the request is made. With a wait of
            // 2 the third poll makes it and the sixth returns the answer; with 0 the first poll
            // does both.
            if (_steps < 0) _steps = wait;
            if (_steps-- > 0) return null;
            if (_answer != null) return _answer;
            _answer = take();
            _steps = wait;
            return wait == 0 ? _answer : null;
        }

        /// <summary>
        /// If the request has not been made yet, it never will be, since an answer that is already
        /// set keeps take from being called.
        /// </summary>
        public void ForceTimeout() => _answer = TransportAnswer.Late;
    }
}

/// <summary>Rolls the same in each game.</summary>
internal sealed class TestRandom : IRandomGenerator
{
    private readonly RandomGenerator _random = new();
    private int _seed;
    /// <summary>
    /// Each call takes the next seed: after BeginAnew(2), which starts with 2000, it is 2001.
    /// </summary>
    public void Initialize() => _random.Initialize(++_seed);

    /// <summary>Whatever was drawn before.</summary>
    public void BeginAnew(int seed) => Initialize(_seed = seed * 1000);
    public void Initialize(int seed) => _random.Initialize(seed);
    public void SetBreadcrumbLogger(IBreadcrumbLogger breadcrumbLogger) { }
    public void UnsetBreadcrumbLogger() { }
    public int GetSeed() => _random.GetSeed();
    public int Next(int min, int max) => _random.Next(min, max);
}
