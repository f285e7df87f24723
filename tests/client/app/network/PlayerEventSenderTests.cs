/*
 * Checks how PlayerEventSender repeats, renews and gives up requests. Start puts a real WebSender
 * on a faked line that notes a request's id, counts it and returns a call whose answer is worked
 * out when it is taken. The tests drive time by hand: web.Update lets answers in, and
 * sender.Update gets the second that decides when something is sent again. Callbacks write into a
 * list, so a test sees what was heard and how often.
 */
using KalnCore;
using KalnMeta;

namespace KalnClient.Tests;

public class PlayerEventSenderTests
{
    private sealed class Reply
    {
        public string? word { get; set; }
    }

    /// <summary>On a bad line a message to the guild arrives a little later, and nobody waits for ever. What was refused is not asked again.</summary>
    [Theory]
    [InlineData(0, false, 1, "hello")]
    [InlineData(3, false, 4, "hello")]
    [InlineData(4, false, 4, TransportErrors.Unreachable)]
    [InlineData(0, true, 1, "no")]
    public void WhatNobodyAnswersIsSentAgainForAShortWhile(int failures, bool isRefused, int sent, string heard)
    {
        var requests = 0;
        // With failures at 3, requests 1 to 3 reach nobody and the 4th hears hello; with 4, the
        // 4th fails too and the sender gives up. A refusal comes with status 200 and an error in
        // its body, and ends the matter after one request.
        var (web, sender) = Start(() => requests++, () => requests <= failures ? TransportAnswer.Unreachable
            : new(200, System.Text.Encoding.UTF8.GetBytes(isRefused ? """{"error":{"errorCode":"no"}}""" : """{"data":{"word":"hello"}}""")));
        List<string?> answers = [];
        sender.Send<Reply>("SAY", new { }, (answer, error) => answers.Add(answer?.word ?? error?.errorCode));
        for (var second = 0; second < 20; second++)
        {
            web.Update();
            sender.Update(second);
            // A repeat needs time to pass: in the round where the first request fails, no second
            // one may leave yet.
            if (second == 0) Assert.Equal(1, requests);
        }
        Assert.Equal((sent, heard), (requests, Assert.Single(answers)));
        // So the server does it only once, when nothing but its answer was lost.
        Assert.Single(_ids.Distinct());
        sender.Send<Reply>("SAY", new { }, null);
        Assert.Equal(2, _ids.Distinct().Count());
    }

    /// <summary>Also where the player does nothing else that would have the game log in again.</summary>
    [Theory]
    [InlineData(true, "hello", 2)]
    [InlineData(false, PlayerEventSender.InvalidSession, 2)]
    public void AnOldSessionIsRenewedOnceForARequest(bool isKnown, string heard, int sent)
    {
        var requests = 0;
        // The answer below reads the sender, which exists only once Start has returned. That works
        // because the lambda runs when an answer is taken, not in Start.
        PlayerEventSender sender = null!;
        (var web, sender) = Start(() => requests++, () => new(200, System.Text.Encoding.UTF8.GetBytes(
            sender.SessionId == "new" && isKnown ? """{"data":{"word":"hello"}}""" : """{"error":{"errorCode":"invalid_session"}}""")));
        sender.SessionId = "old";
        List<string?> answers = [];
        sender.Send<Reply>("SAY", new { }, (answer, error) => answers.Add(answer?.word ?? error?.errorCode));
        for (var second = 0; second < 20; second++)
        {
            web.Update();
            sender.Update(second);
            // As the connection does, which logs in.
            if (sender.LostSession == "old") sender.SessionId = "new";
        }
        // The old session is refused, the loop puts in the new one, and the request goes out
        // again. Where that is refused too, the caller hears invalid_session after 2 requests,
        // with no third try.
        Assert.Equal((sent, heard), (requests, Assert.Single(answers)));
    }

    [Fact]
    public void WhoeverWaitsIsToldWhenNobodyAsksAnyMore()
    {
        var requests = 0;
        var (web, sender) = Start(() => requests++, () => TransportAnswer.Unreachable);
        List<string?> answers = [];
        sender.Send<Reply>("SAY", new { }, (_, error) => answers.Add(error?.errorCode));
        web.Update();
        Assert.Empty(answers);
        // A failure that may still be repeated is kept from the caller, so stopping the retries
        // has to bring the last error out.
        sender.StopAllRetries();
        for (var second = 0; second < 20; second++)
        {
            web.Update();
            sender.Update(second);
        }
        Assert.Equal((1, TransportErrors.Unreachable), (requests, Assert.Single(answers)));
    }

    [Fact]
    public void ALogTellsWhatIsAskedButNoSecret()
    {
        var former = QMLogger.GetLogger();
        List<string> log = [];
        Logger logger = new();
        logger.AddLogAppender(Answers.Create<ILogAppender>((_, said) =>
        {
            log.Add((string)said[0]);
            return null;
        }), "test");
        QMLogger.SetLogger(logger);
        try
        {
            var (web, sender) = Start(() => { }, () => TransportAnswer.Unreachable);
            sender.Send<Reply>("LOGIN", new { word = "hello", clientSecret = "hidden", account = new { password = "hidden" } }, null);
            web.Update();
        }
        finally
        {
            QMLogger.SetLogger(former);
        }
        // Finding the harmless word proves that the request was logged at all; otherwise the next
        // check would pass on an empty log. The password lies inside account, so nested fields are
        // covered too.
        Assert.Contains(log, line => line.Contains("hello"));
        Assert.DoesNotContain(log, line => line.Contains("hidden"));
    }

    /// <summary>
    /// Holds one id per request sent, repeats included. xUnit makes a new instance for each case,
    /// so it starts empty.
    /// </summary>
    private readonly List<string?> _ids = [];

    private (WebSender, PlayerEventSender) Start(Action onRequest, Func<TransportAnswer> answer)
    {
        var call = Answers.Create<ITransportCall>((operation, _) => operation == nameof(ITransportCall.TakeAnswer) ? answer() : null);
        var line = Answers.Create<IServerTransport>((_, sent) =>
        {
            _ids.Add((string?)Newtonsoft.Json.Linq.JObject.Parse(System.Text.Encoding.UTF8.GetString(((TransportRequest)sent[0]!).Body!))["id"]);
            onRequest();
            return call;
        });
        var environment = EnvironmentData.For("game.example.org");
        WebSender web = new() { Line = _ => line };
        return (web, new(web, new KalnServiceEndpointData(environment), new ClientSaveData(environment, null)));
    }
}
