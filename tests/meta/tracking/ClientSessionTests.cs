/*
 * Checks by focus and quit times how ClientSessionHandler splits play into sessions. An absence of
 * 300 or more ends the session at the moment focus was first lost.
 */
namespace KalnMeta.Tests;

public class ClientSessionTests
{
    [Theory]
    [InlineData(299.9f, 0, null)]
    [InlineData(300f, 1, 10f)]
    public void ALongPauseBeginsANewSession(float away, int session, float? endOfFirst)
    {
        ClientSessionHandler handler = new(0);
        var first = handler.CurrentSession;
        handler.RegisterGotFocus(5);
        handler.RegisterLostFocus(10);
        // A repeated loss must not move the end: with 300 away focus returns at 310, only 290
        // after this call, yet the session ends at 10.
        handler.RegisterLostFocus(20);
        handler.RegisterGotFocus(10 + away);
        Assert.Equal((session, endOfFirst, endOfFirst), (handler.CurrentSession.Id, first.EndTime, first.Duration()));
    }

    [Fact]
    public void TheEndOfTheGameEndsTheSessionOnce()
    {
        ClientSessionHandler handler = new(1);
        var first = handler.CurrentSession;
        handler.RegisterApplicationQuit(3);
        handler.RegisterApplicationQuit(9);
        handler.RegisterGotFocus(1000);
        Assert.Equal((1, 2f), (handler.CurrentSession.Id, first.Duration()));
    }
}
