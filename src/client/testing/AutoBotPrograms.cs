using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>A condition for which steps wait.</summary>
public readonly record struct AutoBotWait(string For, Func<bool> IsOver)
{
    /// <summary>Whether it is no condition but a result, which is shown at the end.</summary>
    public bool IsResult { get; private init; }

    public static AutoBotWait Tell(string result) => new(result, () => true) { IsResult = true };
}

/// <summary>A goal of the bot, such as an action on one of the pages.</summary>
/// <param name="Name">The name of the goal, for failures.</param>
/// <param name="Open">Opens the page as a button would; null to start on any page.</param>
/// <param name="About">Parts of the names of controls that are tapped more often than the others.</param>
public sealed record AutoBotSequence(string Name, Action<IViewCommandExecutor>? Open, params string[] About)
{
    /// <summary>Whether the player can open the page; null if <see cref="Open"/> does nothing when it is closed.</summary>
    public Func<UserProgression, bool>? IsOpen { get; init; }

    /// <summary>Whether the sequence ends with the last of the wanted battles.</summary>
    public bool IsFought { get; init; }

    /// <summary>The modes whose battles count; empty for all of them.</summary>
    public GameMode[] Modes { get; init; } = [];

    /// <summary>The number of taps in each battle before the computer takes over.</summary>
    public int TapsInBattle { get; init; }

    /// <summary>Returns a number of the player's state whose change ends the sequence. Without one, the bot only looks around.</summary>
    public Func<UserProgression, long>? Counts { get; init; }

    /// <summary>The steps that are done in place of taps; null to tap.</summary>
    public Func<UserProgression, IEnumerable<AutoBotWait>>? Steps { get; init; }

    /// <summary>Whether the steps work from any page, whatever covers it.</summary>
    public bool IsLed { get; init; }

    /// <summary>The resources that the player gets, as the goal might be out of reach without them.</summary>
    public (ResourceType, int)[] Needs { get; init; } = [];

    /// <summary>Whether energy is refilled on the way, as battles and raids may be the only way to the goal.</summary>
    public bool NeedsEnergy { get; init; }

    /// <summary>The greatest number of taps.</summary>
    public int Taps { get; init; } = 40;

    public bool IsAbout(Touchable it) => About.Any(word => it.Name.AsSpan(it.Name.LastIndexOf('/') + 1).Contains(word, StringComparison.Ordinal));
}

/// <summary>A program for the bot: several goals, one after the other.</summary>
public sealed record AutoBotProgram(string Name, string Help, params AutoBotSequence[] Sequences)
{
    private const int Enough = 400, AFewTaps = 15;
    private const float SecondsOfPage = 1.5f, SecondsOfArena = 2.5f, SecondsOfBack = 0.35f;

    /// <summary>Whether the program is left out when all are run, as it takes long or needs special conditions.</summary>
    public bool IsOnlyByName { get; init; }

    /// <summary>The pages to which other pages lead. Nothing happens if one is closed.</summary>
    public static readonly AutoBotSequence[] Places =
    [
        Place("the arena", it => it.GoToPvpGameModeFromQuestQuickLinksPopup()), Place("the waves", it => it.GoToWavesGameModeFromQuestQuickLinksPopup()),
        Place("the beach", it => it.GoToTreasureBeachGameModeFromQuestQuickLinksPopup()), Place("the guild's boss", it => it.GoToGuildBossGameModeFromQuestQuickLinksPopup()),
        Place("the hero event", it => it.GoToLinearHeroEventFromQuestQuickLinksPopup()), Place("the legendary event", it => it.GoToLegendaryEventFromQuestQuickLinksPopup()),
        Place("live matches", it => it.GoToSyncPvpEventFromQuestQuickLinksPopup()),
        Place("the guild's war", it => it.ToGuildWars(true), it => it.guildProgression.IsInGuild()),
        Place("the bag", it => it.ToInventoryTab(true), it => it.FeatureUnlocker.HasUnlockedInventory()),
        new("the news", it => it.ToDoduvAdo(), "News", "DoduvAdo"),
        Place("the elder's shop", it => it.GoToElderShop(true, 1), it => it.FeatureUnlocker.HasUnlockedElderShop()),
    ];

    private static readonly AutoBotSequence _raid = new("an improvement of a hero", it => it.ToHeroCollectionTab(true), "Upgrade", "Apply", "Find", "Go", "Raid", "Craft", "Promote", "Ascend")
    {
        Counts = it => it.UnitProgression.GetAccumulatedPowerOfAllPlayerUnits(),
        Needs = [(ResourceType.gold, 100_000), (ResourceType.raidTicket, 50)], NeedsEnergy = true, Taps = Enough,
    };

    private static readonly AutoBotSequence _campaign = new("a battle of the campaign", GoToNextBattle, "Battle")
    {
        IsFought = true, Modes = [GameMode.Campaign, GameMode.EliteCampaign, GameMode.MirrorCampaign, GameMode.MirrorEliteCampaign],
    };

    private static readonly AutoBotSequence _home = Go("[AutoBot] NavigateToHomeScreen", it => it.ToHome(true)), _store = Go("[AutoBot] NavigateToStore", it => it.ToStoreTab(true)),
        _gameModes = Go("[AutoBot] NavigateToGameModesMenu", it => it.ToBattleTab(true)),
        _guild = GoToGuild("[AutoBot] NavigateToGuild", it => it.ToGuildTab(true, GuildScreenTabType.Chat));

    /// <summary>Opens all menus one after the other, and does the most common actions there.</summary>
    public static readonly AutoBotProgram StandardMenus = new("standard-menus", "the menus one after the other, two improvements and battles of the campaign",
        _home, _store, AutoBotSequences.Raid, AutoBotSequences.Raid, Go("[AutoBot] NavigateToCollection", it => it.ToHeroCollectionTab(true)),
        Go("[AutoBot] NavigateToInventory", it => it.ToInventoryTab(true), it => it.FeatureUnlocker.HasUnlockedInventory()),
        GoToElderShop(ElderShopScreen.BUY_TAB_INDEX), GoToElderShop(ElderShopScreen.SELL_TAB_INDEX),
        _gameModes, Go("[AutoBot] NavigateToOnslaught", it => it.GoToWavesGameModeFromQuestQuickLinksPopup()), Go("[AutoBot] PressBackButton", _ => AutoBotUtils.PressBack(), seconds: SecondsOfBack),
        _guild, GoToGuild("[AutoBot] NavigateToGuildShop", it => it.ToGuildTab(true, GuildScreenTabType.Shop)),
        GoToGuild("[AutoBot] NavigateToGuildQuests", it => it.ToGuildTab(true, GuildScreenTabType.Quests)),
        GoToGuild("[AutoBot] NavigateToGuildBoss", it => it.GoToGuildBossGameModeFromQuestQuickLinksPopup()), _guild, GoToGuild("[AutoBot] NavigateToGuildWar", it => it.ToGuildWars(true)),
        _gameModes, Go("[AutoBot] NavigateToSalvageRun", it => it.GoToTreasureBeachGameModeFromQuestQuickLinksPopup()),
        _gameModes, Go("[AutoBot] NavigateToArena", it => it.GoToPvpGameModeFromQuestQuickLinksPopup(), seconds: SecondsOfArena), _gameModes, _home,
        _gameModes, AutoBotSequences.RandomUnlockedCampaignBattle);

    public static readonly AutoBotProgram Free = new("free", "whatever comes", new AutoBotSequence("another battle", null) { IsFought = true });

    /// <summary>Returns the programs with this name, or whose names begin with it, such as all "server-" programs for "server".</summary>
    public static IEnumerable<AutoBotProgram> Find(string name) => All.Where(it => it.Name == name || it.Name.StartsWith(name + '-', StringComparison.Ordinal));

    public static readonly AutoBotProgram[] All =
    [
        Free,
        new("campaign", "battles of the campaign", _campaign),
        new("battles", "battles in which it leads the heroes for a while, taps whatever there is, and changes its mind",
            _campaign with { TapsInBattle = 60 }),
        new("rewards", "what waits to be collected",
            new("the quests", it => it.ToQuests(true), "Claim"), new("the achievements", it => it.ToAchievements(), "Claim"), new("the inbox", it => it.ToInboxTab(true), "Claim"),
            new("the battle pass", it => it.ToBattlePass(true), "Claim") { IsOpen = HasBattlePass }),
        new("heroes", "improves a hero, and looks for what that takes", _raid),
        new("shop", "buys something",
            new AutoBotSequence("a purchase", it => it.ToStoreTab(true), "Buy", "Price") { Counts = it => it.resourceProgression.GetResourceAmount(ResourceType.gems), Needs = [(ResourceType.gems, 5_000)],
                Taps = Enough }),
        new("portal", "summons heroes",
            new AutoBotSequence("a summons", it => it.ToStoreTab(SummoningPortalScreen.DisplayLocation), "Summon")
            {
                Counts = it => it.resourceProgression.GetResourceAmount(ResourceType.summoningToken), Needs = [(ResourceType.summoningToken, 20)], Taps = Enough,
            }),
        new("events", "live events that have a page", [.. LiveEventFace.All.Select(Event), Place("the battle pass", it => it.ToBattlePass(true), HasBattlePass)]),
        new("modes", "the ways to play", new AutoBotSequence("the ways to play", it => it.ToBattleTab(true), "GameMode", "Event", "Battle") { Taps = 250, TapsInBattle = AFewTaps }),
        new("guild", "the guild, its boss and its war", new AutoBotSequence("the guild", it => it.ToGuildTab(true, GuildScreenTabType.Chat), "Guild", "Replay") { Taps = 150 }),
        new("places", "pages that are seldom seen", Places),
        new("developers", "the developers' menu, but for what ends the game", new AutoBotSequence("the developers' menu", it => it.ToDebugMenu()) { Taps = 400, TapsInBattle = AFewTaps }),
        StandardMenus with { IsOnlyByName = true },
        new("raid-and-onslaught", "two improvements of heroes, and battles of waves", AutoBotSequences.Raid, AutoBotSequences.Raid, _home, _gameModes, AutoBotSequences.Onslaught) { IsOnlyByName = true },
        new("any-battle", "battles of the campaign's part that is shown, drawn at random", _gameModes, AutoBotSequences.RandomUnlockedCampaignBattle) { IsOnlyByName = true },
        new("lhe", "battles of the hero event", StartLiveEvent<LinearHeroEventModuleData>("linearHero"), _home, _store, _gameModes, AutoBotSequences.LHE) { IsOnlyByName = true },
        .. ServerChecks.All, .. ServerChecks.Longer,
    ];

    /// <summary>Opens the next battle. After a finished campaign the bot would otherwise stay on its map, where there is always something to raid.</summary>
    private static void GoToNextBattle(IViewCommandExecutor commands)
    {
        var (type, campaign, index) = Globals.Get().menuSystems.Campaign.Next;
        commands.ToCampaign(true, type, campaign.id, new CampaignAddress(index, type, campaign.id));
    }

    public static bool HasBattlePass(UserProgression player) => player.BattlePassProgression.TryGetModelOfCurrentlyVisibleEvent(out _);

    private static AutoBotSequence Place(string name, Action<IViewCommandExecutor> open, Func<UserProgression, bool>? isOpen = null) => new(name, open, "Battle") { IsOpen = isOpen, TapsInBattle = AFewTaps };

    private static AutoBotSequence GoToGuild(string name, Action<IViewCommandExecutor> open) => Go(name, open, it => it.guildProgression.IsInGuild());
    private static AutoBotSequence Go(string name, Action<IViewCommandExecutor> open, Func<UserProgression, bool>? isOpen = null, float seconds = SecondsOfPage) =>
        new(name, null) { Steps = _ => Navigate(name, open, seconds), IsOpen = isOpen, IsLed = true };

    /// <summary>Opens a shop that needs an advanced hero, so it is unlocked first. A server that does not trust the game decides by itself.</summary>
    private static AutoBotSequence GoToElderShop(int tab) => Go("[AutoBot] NavigateToElderShop", it => it.GoToElderShop(true, tab), player =>
    {
        if (player.FeatureUnlocker.UseElderShop() && Globals.Get().gameServices.IsBelieved) player.FeatureUnlocker.UnlockElderShopLocally();
        return player.FeatureUnlocker.HasUnlockedElderShop();
    });

    internal static IEnumerable<AutoBotWait> Navigate(string name, Action<IViewCommandExecutor> open, float seconds = SecondsOfPage)
    {
        // A battle may be running, as the last steps can end in one or a person may have started it.
        foreach (var wait in AutoBotSequences.FinishBattle("[AutoBot] PlayStartedBattle")) yield return wait;
        var menus = Globals.Get().menuSystems;
        QMLogger.LogDebug(name);
        // Tutorials are removed, as popups below them can't be closed.
        Globals.Get().tutorialManager?.Destroy();
        menus.BackButtonManager.TryToCloseAllPopupsByPressingBackButtonForAll();
        open(menus.viewCommandExecutor);
        yield return AutoBotUtils.Pause(seconds);
    }

    /// <summary>Loads a state that developers have saved on the server for all.</summary>
    public static AutoBotSequence LoadTemplate(string name)
    {
        return new($"the template {name}", null) { Steps = _ => Load(), IsLed = true };

        IEnumerable<AutoBotWait> Load()
        {
            QMLogger.LogDebug("[AutoBot] LoadTemplate");
            var (isThere, refusal) = (false, (string?)null);
            Globals.Get().menuSystems.Campaign.Player.BeginFrom(name, error => (isThere, refusal) = (true, error));
            yield return new("the player's state from the template", () => isThere);
            if (refusal != null) throw new InvalidOperationException($"the template {name} could not be loaded: {refusal}");
            Loader.LoadMeta();
            yield return new("the menus", () => !Loader.IsLoading());
        }
    }

    /// <summary>Changes the date. A server has a clock of its own, so it is told as well.</summary>
    public static AutoBotSequence TimeTravel(DateTime to)
    {
        return new($"the way to {to:yyyy-MM-dd}", null) { Steps = _ => Travel(), IsLed = true };

        IEnumerable<AutoBotWait> Travel()
        {
            QMLogger.LogDebug("[AutoBot] TimeTravel");
            var player = Globals.Get().menuSystems.Campaign.Player;
            // The server's time is only known after an answer.
            foreach (var wait in Sync()) yield return wait;
            player.Travel(to - TimeManager.ServerTimeUtc());
            foreach (var wait in Sync()) yield return wait;

            IEnumerable<AutoBotWait> Sync()
            {
                var (isThere, refusal) = (false, (string?)null);
                player.AfterNextSync(error => (isThere, refusal) = (true, error));
                yield return new("the player's state on the server", () => isThere);
                if (refusal != null) throw new InvalidOperationException($"nobody could travel to {to:yyyy-MM-dd}: {refusal}");
            }
        }
    }

    /// <summary>Starts a live event. Servers that start their own events are only waited for.</summary>
    public static AutoBotSequence StartLiveEvent<T>(string name) where T : LiveEventProgressionDataModule
    {
        return new($"the begin of the event {name}", null) { Steps = _ => Start(), IsLed = true };

        IEnumerable<AutoBotWait> Start()
        {
            QMLogger.LogDebug($"[AutoBot] Make sure live event {name} is started");
            var player = Globals.Get().menuSystems.Campaign.Player;
            if (AutoBotUtils.HasActiveEventWithType<T>()) QMLogger.LogDebug("[AutoBot] event already started and active");
            else if (player.Services.localBackend != null)
            {
                if (player.Progression.LiveEventsProgression.GetAllLiveEventsWithModuleOfType<T>().Count > 0) QMLogger.LogDebug("[AutoBot] event already started but seemingly not active, removing");
                QMLogger.LogDebug($"[AutoBot] starting live event {name}");
                MadeUpPlayer.AskForLiveEvent(player, name, daysAgo: 0);
                QMLogger.LogDebug("[AutoBot] DoSync");
                player.Notice();
            }
            yield return new("the live event", AutoBotUtils.HasActiveEventWithType<T>);
        }
    }

    private static AutoBotSequence Event(LiveEventFace face) => new($"the event {face.Module}", face.Open, "Battle", "Start", "Claim", "Play")
    {
        IsOpen = it => face.IsUnlocked(it.FeatureUnlocker) && it.LiveEventsProgression.GetAllCurrentlyActiveLiveEvents().Exists(face.IsIn), Taps = 150, TapsInBattle = AFewTaps,
    };
}
