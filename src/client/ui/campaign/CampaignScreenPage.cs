/*
 * Puts a made-up player's menus into chosen situations, so that the campaign map and the game
 * modes can be looked at without playing up to them. The entries of States prepare the player and
 * then show a menu, while Controls change details afterwards. Both pages advance the first
 * campaign through the shared Win. Choices are kept in private fields, which the lambdas read when
 * they run, so these fields must be set before anything is refreshed.
 */
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

public sealed class CampaignScreenPage : MenuPage
{
    public const string New = "New", Midway = "Midway", Won = "A battle was won", NextPart = "A boss was beaten", Mirror = "Locked";

    /// <summary>
    /// _lost counts battles from 1, whereas Lose takes a location counted from 0.
    /// </summary>
    private int _starsBefore, _stars = 3, _lost = 1, _won = 8;

    public override string Name => "campaignscreen";

    /// <summary>
    /// Built anew at each read, unlike States, so the highest battle for the defeat comes from the
    /// campaign as it is then.
    /// </summary>
    protected override DebugElement[] Controls =>
    [
        new DebugNumber("Battles won midway", 0, 70, () => _won, to => _won = to), new DebugButton("Show that", () =>
        {
            Note("Refresh");
            Again();
        }), new DebugNumber("Stars before", 0, CampaignProgression.MAX_STARS - 1, () => _starsBefore, to => _starsBefore = to),
        new DebugNumber("Stars after it", 1, CampaignProgression.MAX_STARS, () => _stars, to => _stars = to), new DebugButton("Win the last battle", () =>
        {
            // The battle won last lies one before the index reached: after 8 wins the index is 8,
            // the animation runs for location 7 and the log calls it level 8. Without a win,
            // location 0 is used. No victory is recorded here; the stars come from the two
            // numbers.
            var campaign = MadeUp.Menus.Player.campaignProgressions.GetFunnelCampaign();
            Note($"Win level {campaign.GetLastLocationIndexReached()} from {_starsBefore} to {_stars} stars");
            MadeUp.Menus.campaignScreen.Get()!.ShowWinAnimationForLevel(new(
                isFirstWin: _starsBefore == 0, won: true, campaign.CampaignId, Math.Max(0, campaign.GetLastLocationIndexReached() - 1), _starsBefore, _stars));
        }) { Note = "The first ones, which teach the game, have no stars." },
        new DebugNumber("Advice after the defeat in battle", 1, MadeUp.Menus.Player.campaignProgressions.GetFunnelCampaign().GetNumberOfLocations(), () => _lost, to =>
        {
            _lost = to;
            Lose(MadeUp.Menus, to - 1);
        }),
    ];

    /// <summary>
    /// The list is built once and kept, but its lambdas run later: a changed _won counts as soon as
    /// Midway is run again.
    /// </summary>
    protected override (string, Action<MenuSystems>)[] States => field ??=
    [
        (New, menus => menus.viewCommandExecutor.ToCampaign(true, CampaignType.Standard)),
        (Midway, menus =>
        {
            Win(menus, _won);
            menus.viewCommandExecutor.ToCampaign(true, CampaignType.Standard);
            // Set once the map is open, so that a tap on a level is written to the log.
            menus.campaignScreen.Get()!.OnLevelTapped = static (campaign, location) => Note($"Start level {location + 1} in {campaign.CampaignType}_{campaign.CampaignId}");
        }),
        (Won, menus =>
        {
            Win(menus, 4);
            // The fifth win, at index 4, is left unseen so that the map has a victory to show when
            // it opens. It must come last, because a later call with isSeen would clear its data
            // too.
            Win(menus, 1, isSeen: false);
            menus.viewCommandExecutor.ToCampaign(true, CampaignType.Standard);
        }),
        (NextPart, menus =>
        {
            Win(menus, 14);
            Win(menus, 1, isSeen: false);
            menus.viewCommandExecutor.ToCampaign(true, CampaignType.Standard);
        }),
        ("A defeat", menus =>
        {
            // Hides the class's text constant of the same name. The number serves as a count and
            // as an index: 20 wins cover locations 0 to 19, so the defeat is shown at location 20,
            // the first one still open.
            const int Won = 20;
            Win(menus, Won);
            Lose(menus, Won);
        }),
        ("A campaign opens", menus =>
        {
            menus.viewCommandExecutor.ToCampaign(true, CampaignType.Standard);
            // Shows the message without unlocking the campaign. The null means that nobody is
            // called back when the popup closes.
            menus.campaignUnlockedPopup.Get()!.Show(menus.Player.campaignProgressions.GetCampaigns(CampaignType.Elite)!.Values.First(), null);
        }),
        ("The other side opens", menus =>
        {
            menus.viewCommandExecutor.ToCampaign(true, CampaignType.Standard);
            menus.campaignUnlockedPopup.Get()!.Show(menus.Player.campaignProgressions.GetCampaigns(CampaignType.Mirror)!.Values.First(), null);
        }),
        ("Elite", menus =>
        {
            // Comes before the map is opened, so that the map finds an unlocked Elite campaign.
            menus.viewCommandExecutor.CheatCampaignUnlock(CampaignType.Elite, menus.Player.campaignProgressions.GetCampaigns(CampaignType.Elite)!.Keys.First());
            menus.viewCommandExecutor.ToCampaign(true, CampaignType.Elite);
        }),
        (Mirror, menus =>
        {
            menus.Player.FeatureUnlocker.ForceDownloadDLC();
            MadeUpPlayer.BeginLiveEvent(Player, "campaignOffer");
            menus.viewCommandExecutor.ToCampaign(true, CampaignType.Mirror);
        }),
    ];

    private static void Note(string what) => Engine.Log.Write(Engine.LogKind.Log, what);

    /// <summary>
    /// Shows the result of a lost battle without recording it in the campaign. Both callbacks do
    /// nothing.
    /// </summary>
    private static void Lose(MenuSystems menus, int location) =>
        menus.battleResult.Get()!.Show(new(menus.Player.campaignProgressions.GetFunnelCampaign(), location, 0, null, [], [], true, () => { }, () => { }, EnemiesLeft: 2));

    /// <summary>Wins the next battles of the first campaign, most of them with all stars.</summary>
    /// <param name="isSeen">Whether the map has shown the victories already.</param>
    internal static void Win(MenuSystems menus, int battles, bool isSeen = true)
    {
        var campaign = menus.Player.campaignProgressions.GetFunnelCampaign();
        for (var i = 0; i < battles; i++)
        {
            // Read afresh in each round, because completing a location and marking it as reached
            // moves the index on. Indices 0 to 4 are won with 3, 3, 2, 3 and 3 stars, and the
            // pattern repeats every five battles.
            var next = campaign.GetLastLocationIndexReached();
            campaign.CompleteLocation(new(new(), Placeholder.Of<IBattleStatisticQuery>(), [], [], []), next, next % 5 == 2 ? 2 : 3, false, 0, 0);
            campaign.MarkAllPendingLocationsAsReached();
        }
        MadeUpPlayer.Claim(menus.Player);
        if (isSeen) campaign.ResetLastCampaignBattleData();
    }
}

public sealed class GameModesPage : MenuPage
{
    public const string New = "New", Announced = "What comes next", AllEvents = "All events at once", TooWeak = "Events that are still locked";

    /// <summary>
    /// These labels are also keys: Controls compares them word for word, so a renamed one must be
    /// changed there too. "As it is" has to stay first, since 0 stands for no choice.
    /// </summary>
    private static readonly string[] _wars =
        ["As it is", "Locked", "Without a guild", "The guild's level is too low", "A reward", "Over without the player", "Preparation", "Preparation with the player", "War without the player", "War"];

    private int _boss, _war, _moreGold;

    public override string Name => "gamemodes";

    protected override DebugElement[] Controls =>
    [
        new DebugChoice("The guild's boss", ["As it is", .. Enum.GetNames<GuildBossLogicState>()], () => _boss, ShowBoss) { Note = "Whoever takes a reward waits a second for it." },
        new DebugChoice("The guild's war", _wars, () => _war, to =>
        {
            _war = to;
            // Guild wars need unlocked guilds.
            if (!Player.Progression.FeatureUnlocker.HasUnlockedGuilds()) Grow(battles: 30);
            // Events of the previous choice go first; otherwise a change from "War" to
            // "Preparation" would leave both.
            Player.Data.liveEvents.liveEvents.RemoveAll(it => it.HasComponent<GuildWarsEventModuleData>() || it.HasComponent<GuildWarsPreparationEventModuleData>());
            Player.Data.PostSyncFromPlayerState();
            switch (_wars[to])
            {
                case "Preparation" or "Preparation with the player": MadeUpWar.Prepare(Player, Content, isEnlisted: _wars[to] != "Preparation"); break;
                case "War" or "War without the player": MadeUpWar.Begin(Player, Content, isEnlisted: _wars[to] == "War"); break;
                default: MadeUpWar.BeginSeason(Player, Content); break;
            }
            // With "The guild's level is too low", the war counts as unlocked but can't be
            // accessed. Null means that this page has no answer of its own, which is the case for
            // "As it is".
            MadeUp.Answer<IFeatureUnlocker>((question, _) => question switch
            {
                nameof(IFeatureUnlocker.HasUnlockedGuildWar) when _war > 0 => _wars[_war] != "Locked",
                nameof(IFeatureUnlocker.CanAccessGuildWar) when _wars[_war] == "The guild's level is too low" => false,
                _ => null,
            });
            MadeUp.Answer<IGuildProgression>((question, _) => question == nameof(IGuildProgression.IsInGuild) && _wars[_war] == "Without a guild" ? false : null);
            // Both choices report a war that is over: "A reward" with the player taking part and
            // the reward for a win, the other without participation or a reward id.
            MadeUp.Answer<IGuildWarProgression>((question, _) => question == nameof(IGuildWarProgression.GetNextClaimableEndOfWarReward) && _wars[_war] is "A reward" or "Over without the player"
                ? new GuildWarEndOfWarRewardDto { participated = _wars[_war] == "A reward", rewardId = _wars[_war] == "A reward" ? Content.Server.guildWar.config.warWinReward.GetStringValue() : null } : null);
            MadeUp.Menus.Refresh();
        }),
        new DebugNumber("Events that bring more gold", 0, 12, () => _moreGold, to =>
        {
            _moreGold = to;
            LiveEventId madeUp = new("moreGold_0");
            var events = Player.Data.liveEvents.liveEvents;
            events.RemoveAll(it => it.liveEventId == madeUp);
            // All these events share one id, by which the removal above finds them, so a new
            // number replaces the old events instead of adding to them. A choice of 3 creates them
            // with 25, 50 and 75.
            for (var i = 0; i < to; i++) events.Add(new() { liveEventId = madeUp, components = [TestLiveEventsProgression.CreateMoreGold(25 * (i + 1))] });
            MadeUp.Menus.Refresh();
        }),
    ];

    protected override (string, Action<MenuSystems>)[] States => field ??=
    [
        (New, Open),
        ("Midway", menus =>
        {
            CampaignScreenPage.Win(menus, 20);
            Open(menus);
        }),
        ("Events", menus =>
        {
            Grow(30);
            MadeUpPlayer.BeginLiveEvent(Player, "heroRelease", daysAgo: 14.5);
            // A negative number of days lies ahead: this event begins in half a day.
            MadeUpPlayer.BeginLiveEvent(Player, "duels", daysAgo: -0.5);
            MadeUpPlayer.BeginLiveEvent(Player, "doubleGold");
            Open(menus);
        }),
        (Announced, menus =>
        {
            Grow();
            foreach (var name in (string[])["legendary", "linearHero", "season", "heroRelease", "hill"]) MadeUpPlayer.BeginLiveEvent(Player, name, daysAgo: -0.5);
            Open(menus);
        }),
        (AllEvents, menus =>
        {
            Grow();
            foreach (var name in (string[])["legendary", "linearHero", "season", "heroRelease", "machines", "campaignEvent", "duels", "greatHunt", "doubleGold"]) MadeUpPlayer.BeginLiveEvent(Player, name);
            // The currency is enough for a chest.
            menus.Player.resourceProgression.SetResourceLocally(ResourceType.hreCurrency, 60);
            Open(menus);
            Player.Services.Settle();
        }),
        (TooWeak, menus =>
        {
            CampaignScreenPage.Win(menus, 20);
            foreach (var name in (string[])["legendary", "season", "machines", "campaignEvent", "duels"]) MadeUpPlayer.BeginLiveEvent(Player, name);
            foreach (var name in (string[])["linearHero", "heroRelease"]) MadeUpPlayer.BeginLiveEvent(Player, name, daysAgo: -0.5);
            Open(menus);
        }),
        ("A new machine is chosen", menus =>
        {
            Grow();
            MadeUpPlayer.BeginLiveEvent(Player, "machines");
            // Needs the event begun just before, as taking the first new unit fails on an empty
            // list.
            menus.Player.MachinesOfWarEventProgression.SelectUnit(menus.Player.MachinesOfWarEventProgression.GetNewUnits()[0], null);
            Player.Services.Settle();
            Open(menus);
        }),
    ];

    /// <summary>
    /// The list in Controls puts "As it is" before the enum's names, so choice 1 is the value at
    /// index 0, and choice 0 gives null.
    /// </summary>
    private GuildBossLogicState? Boss => _boss > 0 ? Enum.GetValues<GuildBossLogicState>()[_boss - 1] : null;

    private void ShowBoss(int to)
    {
        _boss = to;
        // The guild's boss needs unlocked guilds.
        if (!Player.Progression.FeatureUnlocker.HasUnlockedGuildBoss()) Grow(battles: 30);
        // Relies on the order of the enum: the states after NoGuild need a guild. For "As it is"
        // the comparison with null is false, and no guild is joined.
        if (Boss > GuildBossLogicState.NoGuild && !Player.Progression.guildProgression.IsInGuild()) MadeUpPlayer.JoinGuild(Player);
        MadeUp.Answer<IGuildBossProgression>((question, _) => question switch
        {
            nameof(IGuildBossProgression.GetCurrentState) => Boss,
            nameof(IGuildBossProgression.GetPendingBossReward) when Boss == GuildBossLogicState.BossRewardPending => GuildBossPage.Fallen,
            nameof(IGuildBossProgression.GetSeasonEndReward) when Boss == GuildBossLogicState.SeasonRewardPending => GuildBossPage.Ended,
            _ => null,
        });
        MadeUp.Menus.Refresh();
        // After the pause the choice moves on to SeasonRunning, with 1 added for "As it is". If
        // another choice was made or another state was opened meanwhile, _boss differs and the
        // timer does nothing.
        if (Boss is GuildBossLogicState.LoadingAfterClaimingBossReward or GuildBossLogicState.LoadingAfterClaimingSeasonReward) Engine.Tween.Pause(1).OnDone(() =>
        {
            if (_boss == to) ShowBoss(1 + Array.IndexOf(Enum.GetValues<GuildBossLogicState>(), GuildBossLogicState.SeasonRunning));
        });
    }

    private void Open(MenuSystems menus)
    {
        // The answers given to MadeUp read _boss and _war when they are asked, so zeros here end
        // the effect of earlier choices on them before the menus open.
        _boss = _war = _moreGold = 0;
        menus.viewCommandExecutor.ToCampaign(true, CampaignType.Standard);
        menus.viewCommandExecutor.ToBattleTab(true);
    }
}
