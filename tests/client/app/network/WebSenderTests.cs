/*
 * Checks that WebSender turns what comes back into either a parsed reply or an error code, and
 * tells it once. Ask puts a fixed TransportAnswer behind a faked line, sends one GET and returns
 * what the callback heard. The test of silence goes a level lower and runs the real
 * HttpServerTransport against a listener on the same machine.
 */
using System.Net;
using System.Net.Sockets;
using System.Text;
using KalnMeta;

namespace KalnClient.Tests;

public class WebSenderTests
{
    private sealed class Reply
    {
        public string? word { get; set; }
    }

    /// <summary>A page of whoever stands between the game and its server is no answer, and what a server refuses for good is not asked for again.</summary>
    [Theory]
    [InlineData(200, """{"word":"hello"}""", "hello", false)]
    [InlineData(200, "null", TransportErrors.InvalidResponse, false), InlineData(200, "<html>", TransportErrors.InvalidResponse, false)]
    [InlineData(404, """{"word":"hello"}""", "http_404", true), InlineData(503, "", "http_503", false)]
    [InlineData(0, "", TransportErrors.Unreachable, false), InlineData(-1, "", TransportErrors.ClientTimeout, false)]
    public void EveryAnswerIsEitherGoodOrSaysWhatIsWrong(int status, string body, string expected, bool isRefusal)
    {
        // A status of -1 just picks the shared Late answer, while 0 with an empty body goes
        // through as it is and must be read as Unreachable. The body sent with 404 would parse,
        // and still the status wins.
        var answer = status < 0 ? TransportAnswer.Late : new(status, Encoding.UTF8.GetBytes(body));
        var (heard, error) = Ask(answer);
        Assert.Equal((expected, isRefusal), (heard?.word ?? error?.errorCode, TransportErrors.IsRefusal(error)));
    }

    [Fact]
    public void WhoeverNoLongerWaitsHearsNoLateAnswer() =>
        Assert.Equal(TransportErrors.ClientTimeout, Ask(new(200, """{"word":"hello"}"""u8.ToArray()), isGivenUp: true).Error?.errorCode);

    /// <summary>Nor is somebody waited for who says nothing at all, however long an answer may take.</summary>
    [Fact]
    public void SilenceEndsSoonerThanALongAnswer()
    {
        using TcpListener silent = new(IPAddress.Loopback, 0);
        silent.Start();
        var call = new HttpServerTransport().Send(new("GET", $"http://{silent.LocalEndpoint}/", new Dictionary<string, string>(), null, TimeoutMs: int.MaxValue, SilenceMs: 50));
        Beside.Wait(() => call.TakeAnswer() != null, () => { });
        // Taking an answer does not use it up: asked again, the call yields the same object.
        Assert.Same(TransportAnswer.Late, call.TakeAnswer());
    }

    private static (Reply? Answer, Error? Error) Ask(TransportAnswer answer, bool isGivenUp = false)
    {
        var call = Answers.Create<ITransportCall>((operation, _) => operation == nameof(ITransportCall.TakeAnswer) ? answer : null);
        WebSender web = new() { Line = _ => Answers.Create<IServerTransport>((_, _) => call) };
        List<(Reply?, Error?)> heard = [];
        var request = web.Get<Reply>("https://game.example.org/", (found, error) => heard.Add((found, error)));
        // Given up before the first update, the request must ignore the good answer that lies
        // ready. The second update would expose a callback that is called twice.
        if (isGivenUp) request.ForceTimeout();
        web.Update();
        web.Update();
        return Assert.Single(heard);
    }
}
