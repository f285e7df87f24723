/*
 * Checks scrolling lists inside real pages: that they are back at their top when a screen is
 * opened again, and that their panels use enough of the window. Both tests go through Open, which
 * starts a page in a named state and returns the top screen with the first list that overflows.
 * The World is a field, and xUnit makes a new instance of the class for each case, so no case sees
 * the pages of another.
 */
using Engine;
using Engine.Views;

namespace KalnClient.Tests;

/// <summary>Lists of which the usual window shows a part. The diaries of pages see all of them at once.</summary>
public sealed class ListTests : IDisposable
{
    /// <summary>
    /// Sizes the window and also turns heights on screen into fractions of it, so both stay in
    /// step.
    /// </summary>
    private const int Height = 960;

    private readonly World _world = new(new(540, Height));

    public void Dispose() => _world.Dispose();

    [Theory]
    [InlineData(typeof(AchievementsPage), AchievementsPage.Rich), InlineData(typeof(BattlePassesPage), "Quests"), InlineData(typeof(InboxesPage), "Kinds"), InlineData(typeof(GuildWarsPage), "Ranking")]
    [InlineData(typeof(CountriesPage), "Own")]
    public void WhoeverComesBackFindsAListAtItsTop(Type page, string state)
    {
        var (screen, list) = Open(page, state);
        var start = list.NormalizedPosition.Y;
        list.ScrollToBottom();
        _world.Wait(0.2f);
        // Proves that the list has really moved. Otherwise the check at the end would hold without
        // any return to the top.
        Assert.NotEqual(start, list.NormalizedPosition.Y);
        if (screen is PageScreen left)
        {
            // The way back is taken while the page is still open and used after it has been
            // hidden.
            var comeBack = left.GetWayBack();
            left.Hide();
            comeBack();
        }
        else if (screen is KalnBasePopup popup)
        {
            popup.ImmediatelyHide();
            popup.AnimateShow();
        }
        _world.Wait(0.5f);
        Assert.False(screen.IsHidden());
        // Position 1 is the top. The first opening is checked along with the second, and the two
        // deviations are added: 1 and 0.9995 pass with 0.0005.
        Assert.Equal((1, 1), (start, list.NormalizedPosition.Y), (a, b) => MathF.Abs(a.Item1 - b.Item1) + MathF.Abs(a.Item2 - b.Item2) < 0.001f);
    }

    /// <summary>Nobody looks for a hero through a slit while half of the window is empty.</summary>
    [Theory]
    [InlineData(typeof(SeasonRewardsPage), "A season of the arena"), InlineData(typeof(GuildsPage), "Gifts"), InlineData(typeof(UpgradesPage), "Missing")]
    [InlineData(typeof(SeasonRewardsPage), "Forty milestones"), InlineData(typeof(BattleStartPage), "Two raids for an upgrade"), InlineData(typeof(MachinesMapPage), "A gift for some"), InlineData(typeof(GuildsPage), "Levels")]
    [InlineData(typeof(GuildBossPage), GuildBossPage.Contributions), InlineData(typeof(CountriesPage), "Own"), InlineData(typeof(GuildWarsPage), GuildWarsPage.Members), InlineData(typeof(ItemsPage), "FullChoice")]
    [InlineData(typeof(ItemsPage), "FullBurn"), InlineData(typeof(PortalPage), PortalPage.Chances), InlineData(typeof(PvpPage), "Hall of fame"), InlineData(typeof(MessagePopupPage), MessagePopupPage.LongText)]
    [InlineData(typeof(CelebrationsPage), "Way"), InlineData(typeof(UpgradesPage), UpgradesPage.Tree), InlineData(typeof(WhereToFindPage), "Orb"), InlineData(typeof(SurvivalPage), "Before the battle")]
    public void AListThatGoesOnHasTheRoomThatThereIs(Type page, string state)
    {
        var (screen, list) = Open(page, state);
        // The cast demands that the top screen is a PanelPopup, so states that open another kind
        // of screen do not belong in this data.
        var (panel, seen) = (((PanelPopup)screen).Panel.OnScreen().Height / Height, list.Viewport.OnScreen().Height / Height);
        // A panel over 0.7 is enough by itself. A lower one must pass 0.5 and its list 0.2: with
        // 600 of 960 the panel has 0.63, and its list needs more than 192.
        Assert.True(panel > 0.7f || seen > 0.2f && panel > 0.5f, $"The panel takes {panel:0.00} of the window's height, its list {seen:0.00}");
    }

    private (Screen Screen, ScrollRect List) Open(Type page, string state)
    {
        ((MenuPage)Activator.CreateInstance(page)!).Begin(state);
        _world.Wait(0.7f);
        var screen = PageDiary.FindTop()!;
        // Content must be more than one unit taller than its viewport, which leaves out rounding
        // differences. First throws if no list overflows, so a state needs enough rows.
        return (screen, screen.GetInChildren<ScrollRect>().First(it => it is { ActiveAndEnabled: true, Vertical: true, Content: { } content } && content.Rect.Height > it.Viewport.Rect.Height + 1));
    }
}
