/*
 * Brings a menu page into a situation and checks which text terms it shows and which it leaves
 * out. A row of _rows names the page, its state, a change and the two terms; APageSaysWhatHoldsNow
 * begins the page, applies the change, refreshes and then collects the terms of the active labels.
 * Two further tests look at the guilds that a search suggests and at the short status of the guild
 * war. Change, which replaces one answer of a progression interface, comes from RefusalTests.
 */
using Engine;
using KalnCore;
using KalnMeta;
using static KalnClient.Tests.RefusalTests;

namespace KalnClient.Tests;

/// <summary>Which of several things a page says, and what it leaves out then.</summary>
public sealed class PageStateTests : IDisposable
{
    private readonly World _world = new(new(540, 960));

    public void Dispose() => _world.Dispose();

    /// <summary>
    /// An empty Said means that only LeftOut is checked. A null Change leaves the page as its state
    /// has opened it.
    /// </summary>
    private sealed record Row(MenuPage Page, string State, Action<MenuPage, MenuSystems>? Change, string Said, string LeftOut);

    /// <summary>
    /// The values are functions, so a page is made inside the running test, when its World exists,
    /// and not when Names is read.
    /// </summary>
    private static readonly Dictionary<string, Func<Row>> _rows = new()
    {
        ["a member who leaves has to wait for the next guild"] = () => Leave(_ => { }, "UI/Guilds_LeaveGuildPopup_Description_Cooldown", "UI/Guilds_LeaveGuildPopup_Description_Leader"),
        ["a leader cannot leave the others alone"] = () => Leave(guild => guild.GetMyGuildMember()!.role = GuildMemberRole.Leader, "UI/Guilds_LeaveGuildPopup_Description_Leader", "UI/Guilds_LeaveGuildPopup_Description_Cooldown"),
        ["with the last one the guild is gone"] = () => Leave(guild => guild.GetCurrentGuildState()!.Members.RemoveAll(member => !member.IsMe), "UI/Guilds_LeaveGuildPopup_Description_Last", "UI/Guilds_LeaveGuildPopup_Description_Cooldown"),
        ["members answer no requests"] = () => new(new GuildsPage(), GuildsPage.Requests, (_, menus) =>
        {
            // The role is changed before the popup is shown, so that the popup is built for a
            // plain member.
            menus.Player.guildProgression.GetMyGuildMember()!.role = GuildMemberRole.Member;
            menus.viewCommandExecutor.ShowGuildDetailsPopup(menus.Player.guildProgression.GetCurrentGuildId()!);
        }, "", "UI/GuildRequest_Tab_Requests"),
        ["elders buy from nobody"] = () => new(new ShopScreenPage(), ShopScreenPage.Selling, (page, _) =>
        {
            var units = page.Player.Progression.ElderShopProgression.GetEligibleUnitsAndExcessShards();
            // The list that the progression returned is emptied and handed back as the answer,
            // which keeps its type.
            units.Clear();
            Change<IElderShopProgression>(page, nameof(IElderShopProgression.GetEligibleUnitsAndExcessShards), units);
        }, "UI/ElderShopScreen_NoHeroes", "UI/ElderShopScreen_FewHeroes"),
        ["a hero comes for certain after many summons"] = () => new(new PortalPage(), PortalPage.Gate, (_, menus) =>
        {
            var (portal, products) = ("summoningPortal1", menus.Player.productsProgression);
            // One miss fewer than the guaranteed total makes the next roll the certain one: were
            // the total 10, 9 misses would be set.
            menus.Player.LootProgression.SetMercyMisses(products.GetSummoningPortalMercyRoot(portal)!, new ShowDropChancesPopupCommand(menus).GetPortalChances(portal).Mercy!.totalRollsForGuaranteedHit - 1);
        }, "UI/Portal_MercyNow", "UI/Portal_MercyIn"),
        ["who has bought energy is told when it can be bought again"] = () => new(new BattleStartPage(), "No energy", (_, menus) =>
        {
            // The refill is really bought through its button, and the popup is then shown again to
            // tell of the state after the purchase.
            Taps.Buttons("UI/OutOfStaminaPopup_Refill").First().Clicked.Send();
            menus.viewCommandExecutor.ShowStaminaProductPopup();
        }, "UI/OutOfStaminaPopup_RefillsBack", "UI/OutOfStaminaPopup_Wait"),
        ["energy comes back by itself"] = () => new(new BattleStartPage(), "No energy", null, "UI/OutOfStaminaPopup_Wait", "UI/OutOfStaminaPopup_RefillsBack"),
        ["after the gift of the day comes that of tomorrow"] = () => new(
            new QuestsPage(), QuestsPage.New, (page, menus) => menus.Player.questProgression.ClaimDailyLoginBonus(out var _), "UI/QuestScreen_DLBNextReward_Long", "UI/QuestScreen_DailyLoginBonusToday"),
        ["those who come along are announced, not chosen"] = () => new(new MachinesMapPage(), MachinesMapPage.Friends, (_, menus) =>
        {
            // The term gets a text before the popup is shown. The row still looks for the term and
            // not for these words.
            Terms.Start(new() { Texts = { ["UI/mow_enhancement_cta_Summons"] = "They come along" } });
            menus.viewCommandExecutor.ShowMachinesOfWarApplyEnhancementPopup(7, (_, _, _) => { });
        }, "UI/mow_enhancement_cta_Summons", "UI/MoW_Map_AsAtStart"),
        ["a war without a guild"] = () => new(
            new GuildWarsPage(), GuildWarsPage.War, (page, _) => Change<IGuildProgression>(page, nameof(IGuildProgression.IsInGuild), false), "UI/GuildWars_NotInGuild_Header", "UI/GuildWars_MainView_Attack_Button"),
    };

    public static TheoryData<string> Names => [.. _rows.Keys];

    [Theory, MemberData(nameof(Names))]
    public void APageSaysWhatHoldsNow(string name)
    {
        var row = _rows[name]();
        var menus = row.Page.Begin(row.State);
        _world.Wait();
        row.Change?.Invoke(row.Page, menus);
        menus.Refresh();
        _world.Wait();
        // Terms are compared instead of words, so the result doesn't depend on a language. Labels
        // without a term are passed over.
        HashSet<string> said = [.. SceneObject.FindAll<Localize>().Where(it => it.ActiveAndEnabled && it.Term is { Length: > 0 }).Select(it => it.Term)];
        // Comparing a pair shows in a failure which half is wrong: the first is false if the
        // expected term is missing, the second true if the unwanted one is there.
        Assert.Equal((true, false), (row.Said == "" || said.Contains(row.Said), said.Contains(row.LeftOut)));
    }

    /// <summary>Nobody is sent to a guild that would not take them.</summary>
    [Fact]
    public void GuildsAreSuggestedToThoseWhoCanJoin()
    {
        GuildsPage page = new();
        page.Begin(GuildsPage.Search);
        // The level is lowered before the search is sent, since the suggestions are made for the
        // level held then.
        Change<IPlayerProgression>(page, nameof(IPlayerProgression.GetPowerLevel), new Level(2));
        _world.Wait();
        Taps.Buttons("UI/Guilds_Search").First().Clicked.Send();
        page.Player.Services.Settle();
        _world.Wait();
        // The last active label of a row that reads as a whole number is taken for the level it
        // asks for. A row without such a label makes Last throw.
        var levels = SceneObject.FindAll<GuildElementWidget>().Where(it => it.ActiveAndEnabled).Select(it => int.Parse(it.GetInChildren<TextLabel>().Last(label => label.ActiveAndEnabled && int.TryParse(label.Text, out _)).Text)).ToList();
        // Assert.All passes on an empty list, so there must be at least one guild.
        Assert.NotEmpty(levels);
        Assert.All(levels, level => Assert.InRange(level, 1, 2));
    }

    /// <summary>In a few words, on the button that leads to it.</summary>
    /// <param name="what">What else holds there: which phase has begun without the player or is about to begin, or that the guild is too small.</param>
    [Theory]
    [InlineData(GuildWarsPage.War, "", "Score")]
    [InlineData(GuildWarsPage.Preparation, "", "EnlistNow")]
    [InlineData(GuildWarsPage.Alone, "", "NotInGuild_Header")]
    [InlineData(GuildWarsPage.Won, "", "Reward")]
    [InlineData(GuildWarsPage.Between, "IsWaitingForPreparationPhase", "Waiting For Preparation Time Hours")]
    [InlineData(GuildWarsPage.Between, "IsWaitingForWarPhase", "Waiting For War Time Hours")]
    [InlineData(GuildWarsPage.Between, "IsWaitingForEndOfSeason", "Waiting For Season End Time Hours")]
    [InlineData(GuildWarsPage.Between, "War", "NotPartOfRunningWarPhase_Header")]
    [InlineData(GuildWarsPage.Between, "Preparation", "NotPartOfRunningPreparationPhase_Header")]
    [InlineData(GuildWarsPage.Between, "", "InbetweenSeasons_Header")]
    [InlineData(GuildWarsPage.Between, "small", "Reach Guild Level 1")]
    public void TheWarTellsWhatItWaitsFor(string state, string what, string expected)
    {
        GuildWarsPage page = new();
        var player = page.Begin(state).Player;
        if (what == "small") Change<IFeatureUnlocker>(page, nameof(IFeatureUnlocker.CanAccessGuildWar), false);
        // Only the state between wars gets made-up answers about the schedule; in the other states
        // the page's own answers decide.
        if (state == GuildWarsPage.Between) page.MadeUp.Answer<IGuildWarProgression>((asked, arguments) =>
        {
            // The status asked about is compared by its name, so "War" answers true for that one
            // alone, and an empty text answers false to them all.
            if (asked == nameof(IGuildWarProgression.HasStatusAccordingToSchedule)) return $"{arguments[0]}" == what;
            if (!asked.StartsWith("IsWaitingFor", StringComparison.Ordinal)) return null;
            // The first argument takes the time that is left, and is filled in even when the
            // answer is false. With "IsWaitingForWarPhase" the question of that name gets true and
            // three hours, and the other waiting questions get false.
            arguments[0] = TimeSpan.FromHours(3);
            return asked == what;
        });
        // Only the end of the status is compared, so whatever stands before it is not checked.
        Assert.EndsWith(expected, GuildWarsCommandHelper.GetStatus(player));
    }

    /// <summary>
    /// The change comes before the popup, which picks its description from the guild as it is when
    /// it is shown.
    /// </summary>
    private static Row Leave(Action<IGuildProgression> change, string said, string leftOut) => new(new GuildsPage(), GuildsPage.Members, (_, menus) =>
    {
        change(menus.Player.guildProgression);
        menus.viewCommandExecutor.ShowLeaveGuildPopup();
    }, said, leftOut);
}
