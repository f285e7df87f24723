/*
 * Checks that a gift in the inbox pays out once, even after the player is loaded again. Each test
 * instance works in its own temporary folder, which xUnit has removed through Dispose, while the
 * loaded content is shared by the class.
 */
using KalnClient;
using KalnMeta;

namespace Kaln.Tests;

public sealed class RewardsTests : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("kaln-rewards").FullName;

    public void Dispose() => Directory.Delete(_folder, true);

    private static readonly GameContent _content = GameContent.Load(Folders.Content);

    [Fact]
    public void AGiftInTheInboxIsGivenOnce()
    {
        LocalPlayer player = new(_content, _folder);
        UserProgression progression = player.Progression;
        // The amount beforehand is kept because a new player may already own gems.
        var gems = progression.resourceProgression.GetResourceAmount(ResourceType.gems);
        progression.InboxProgression.AddInboxItemLocallyIfNotExistent(new RewardedInfoUserInboxItem
        {
            id = new("gift"), type = $"{InboxItemType.userRewardedInfo}",
            rewards = [new() { type = RewardType.Resource, resourceCategory = ResourceCategory.Global, id = "gems", amount = 30 },
                new() { type = RewardType.XpBook, id = _content.Config.consumables.xpBooks[0].id, amount = 2 }],
        });
        Assert.Equal(2, progression.InboxProgression.ClaimInboxItem(new("gift"))!.Count);
        Assert.Null(progression.InboxProgression.ClaimInboxItem(new("gift")));
        player.Update();

        // A second player on the same folder acts as a restart: gems, books and the mark that the
        // gift was claimed must come back from storage.
        UserProgression again = new LocalPlayer(_content, _folder).Progression;
        Assert.Equal(gems + 30, again.resourceProgression.GetResourceAmount(ResourceType.gems));
        Assert.Equal(2, again.consumablesProgression.GetAmountOfBook(_content.Config.consumables.xpBooks[0].id));
        Assert.Null(again.InboxProgression.ClaimInboxItem(new("gift")));
    }
}
