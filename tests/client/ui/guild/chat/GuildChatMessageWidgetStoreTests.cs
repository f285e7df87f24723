/*
 * Checks that GuildChatMessageWidgetStore keeps a member's latest wish, in whatever order wishes
 * are told again.
 */
using KalnMeta;
using Xunit;

namespace KalnClient.Tests;

public sealed class GuildChatMessageWidgetStoreTests
{
    private readonly GuildChatMessageWidgetStore _store = new(9);

    /// <summary>
    /// Each wish comes from the same member. The minute decides which one is newer, and 5 received
    /// of 5 requested means that it is fulfilled.
    /// </summary>
    private void Hear(string wish, int minute, int received = 0) => _store.AddGiftingRequestMessageWidget(
        new(new(2026, 1, 1, 0, minute, 0, DateTimeKind.Utc), new("somebody", null, AvatarData.CreateDefault(), isMe: false), null!) { RequestId = wish, RequestedAmount = 5, ReceivedAmount = received }, null, needsUpdate: true);

    /// <summary>The guild tells all wishes again whenever something has changed.</summary>
    [Fact]
    public void AMemberHasOneWishAtATimeAlsoWhenItIsOver()
    {
        Hear("old", 1);
        Hear("new", 2);
        Hear("old", 1);
        Assert.Equal(["new"], Wishes());
        Hear("new", 2, received: 5);
        // The fulfilled wish is no longer listed, but it must still keep the older one from coming
        // back.
        Hear("old", 1);
        Assert.Empty(Wishes());
        Assert.Null(_store.GetNextNeedsUpdateMessage());
        // The last gift was refused.
        Hear("new", 2, received: 4);
        Assert.Equal(["new"], Wishes());

        IEnumerable<string> Wishes() => _store.GetAllGiftingRequestMessages().Select(it => it.RequestId);
    }
}
