/*
 * Checks that long vertical lists in popups leave enough height to see several rows at once. Each
 * case opens one gallery page in one state inside a 540 by 960 world, lets it settle, collects the
 * scroll views that overflow and measures their viewports.
 */
using Engine;

namespace KalnClient.Tests;

/// <summary>Diaries read lists as a whole. Players see what fits into the window.</summary>
public class PopupListTests
{
    /// <summary>Room for three or four rows. Nobody would compare or choose in less.</summary>
    private const float Least = 440;

    [Theory, InlineData("battlestart", "Two raids for an upgrade"), InlineData("guild", "Members"), InlineData("guild", "Gifts"), InlineData("guildboss", "Contributions"), InlineData("guildwar", "Members"),
     InlineData("items", "FullChoice"), InlineData("items", "FullBurn"), InlineData("messagepopups", "A long text"), InlineData("portal", "Chances"), InlineData("profile", "Avatars"), InlineData("pvp", "Hall of fame"),
     InlineData("seasonrewards", "Forty milestones"), InlineData("seasonrewards", "A season of the arena"), InlineData("survival", "Before the battle"), InlineData("upgrades", "Missing"),
     InlineData("wheretofind", "Gold")]
    public void SeveralRowsOfALongListAreSeenAtOnce(string page, string state)
    {
        using World world = new(new(540, 960));
        ((MenuPage)GalleryTests.New(page)).Begin(state);
        world.Wait();
        // A list counts from more than one unit of overflow, so one that fits its window may have
        // a small viewport.
        var lists = SceneObject.FindAll<ScrollRect>().Where(it => it.ActiveAndEnabled && it.Vertical && it.GetInParents<KalnBasePopup>() != null && it.Content.Rect.Height > it.Viewport.Rect.Height + 1).ToList();
        // Assert.All passes on an empty collection, so a state without a long list has to fail
        // here.
        Assert.NotEmpty(lists);
        Assert.All(lists, it => Assert.True(it.Viewport.Rect.Height > Least));
    }
}
