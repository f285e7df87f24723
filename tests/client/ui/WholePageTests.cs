/*
 * Opens listed pages in a given state, has a TapDiary press what can be tapped there, and checks
 * the resulting lines against the diary kept in WholeDiary.txt. One table of page types and states
 * drives it: its entries become names, the names become the theory's cases, and each case looks up
 * its page by name. A second test covers the other direction, that no diary line names a page or
 * state the table lacks.
 */
using Engine;

namespace KalnClient.Tests;

/// <summary>Everything that can be tapped on the pages where players spend most of their time. Of all other states <see cref="TapDiary"/> tries a part.</summary>
public sealed class WholePageTests
{
    private static readonly Diary _lines = new("client", "ui", "WholeDiary.txt") { LeavesOrderToPages = true };

    private static readonly (Type Page, string State)[] _pages =
    [
        (typeof(KalnHomePage), "Rich"), (typeof(CampaignScreenPage), "Midway"), (typeof(GameModesPage), "All events at once"), (typeof(BattleStartPage), "A boss, and raids"),
        (typeof(HeroDetailsPage), "Grown"), (typeof(HeroDetailsPage), "Machine"), (typeof(HeroDetailsPage), "Locked"), (typeof(ItemsPage), "Better"), (typeof(UpgradesPage), "Tree"),
        (typeof(GuildsPage), "Quests"), (typeof(GuildsPage), "Members"), (typeof(GuildBossPage), "Boss"), (typeof(GuildBossPage), "Briefing"), (typeof(GuildWarsPage), "War"),
        (typeof(GuildWarsPage), "Front"), (typeof(GuildWarsPage), "Preview"), (typeof(GuildWarsPage), "Battlefields"), (typeof(GuildWarsPage), "Own zone"), (typeof(PvpPage), "Duels"),
        (typeof(PvpPage), "Ranking"), (typeof(PvpPage), "Preview"), (typeof(TracksPage), "Waves"), (typeof(MachinesMapPage), "With gifts"), (typeof(MachinesOfWarPage), "Before a battle"),
        (typeof(CampaignEventPage), "Map"), (typeof(MilestoneEventsPage), "Season"), (typeof(MilestoneEventsPage), "New hero, much has happened"), (typeof(HeroEventsPage), "Legend"),
        (typeof(HeroEventsPage), "Road"), (typeof(BattlePassesPage), "Climbing"), (typeof(BattlePassesPage), "Quests"), (typeof(PortalPage), "Gate"), (typeof(ShopScreenPage), "Rich"),
        (typeof(ProfilePage), "Own"), (typeof(SettingsPage), "Settings"), (typeof(GuildsPage), "Other"), (typeof(GuildWarsPage), "Line-up"), (typeof(ItemsPage), "Inventory"), (typeof(HeroDetailsPage), "Books"),
        (typeof(HeroCollectionPage), "Grown"), (typeof(InboxesPage), "Kinds"), (typeof(QuestsPage), "Done"), (typeof(MachinesOfWarPage), "Choice"), (typeof(CampaignEventPage), "Choice"), (typeof(PvpPage), "Live matches"),
    ];

    /// <summary>
    /// Keys look like "PvpPage, Duels". A pair listed twice makes ToDictionary throw, which fails
    /// the whole class, and this field must stay below _pages because static initializers run in
    /// textual order.
    /// </summary>
    private static readonly Dictionary<string, (Type Page, string State)> _names = _pages.ToDictionary(it => $"{it.Page.Name}, {it.State}");

    public static TheoryData<string> Names => [.. _names.Keys];

    /// <summary>
    /// The part before the first " =&gt; " must be a key of _names, so renaming a state means
    /// renaming its diary lines too. A line name without the arrow throws here.
    /// </summary>
    [Fact]
    public void EachLineBelongsToAPage() => Assert.Empty(_lines.Names.Select(it => it[..it.IndexOf(" => ", StringComparison.Ordinal)]).Except(_names.Keys));

    [Theory, MemberData(nameof(Names))]
    public void WhateverIsTappedDoesAsItsLineSays(string name)
    {
        var (type, state) = _names[name];
        using Diary.StillClock clock = new();
        using World world = new(new(540, 960));
        Diary.Unroll();
        Terms.Start(Diary.Language);
        var page = (MenuPage)Activator.CreateInstance(type)!;
        Open();
        // They say the same on most pages.
        var tabs = page is KalnHomePage or GuildsPage or HeroCollectionPage ? PageDiary.Ask(SceneObject.FindAll<KalnTabs>().FirstOrDefault(it => it.ActiveAndEnabled), []) : [];
        // Open goes along as a callback, so that the page can be rebuilt in its starting state
        // between presses.
        var lines = new TapDiary(world, page, name, _lines).PressEverything(Open);
        if (tabs.Count > 0) lines.Add("tabs", tabs);
        var fault = _lines.FindFaults(name, lines);
        Assert.True(fault == null, fault);

        void Open()
        {
            // Clears what the last opening left in the scene; the array copy keeps the loop
            // independent of changes to Roots.
            foreach (var root in Scenes.Active.Roots.ToArray()) EngineObject.DestroyNow(root);
            page.Begin(state);
            // Ten steps of 0.12 advance the world by 1.2 before anything is pressed.
            for (var i = 0; i < 10; i++) world.Step(0.12f);
        }
    }
}
