using Engine;
using KalnMeta;

namespace KalnClient.Tests;

public sealed class EventPopupsTests
{
    [Fact]
    public void What_an_event_at_home_brings_is_claimed_one_after_another()
    {
        using World world = new(new(540, 960));
        var menus = new EventPopupsPage().Begin(EventPopupsPage.Earned);
        world.Wait();
        var resources = menus.Player.resourceProgression;
        var (gold, tickets) = (resources.GetResourceAmount(ResourceType.gold), resources.GetResourceAmount(ResourceType.raidTicket));
        world.Tap("UI/QuestScreen_Claim");
        Assert.Equal((gold + 400, tickets), (resources.GetResourceAmount(ResourceType.gold), resources.GetResourceAmount(ResourceType.raidTicket)));
        world.Wait(3);
        world.Tap("UI/QuestScreen_Claim");
        Assert.Equal((gold + 400, tickets + 5), (resources.GetResourceAmount(ResourceType.gold), resources.GetResourceAmount(ResourceType.raidTicket)));
        world.Wait(3);
        Assert.Empty(Taps.Buttons("UI/QuestScreen_Claim"));
    }
}
