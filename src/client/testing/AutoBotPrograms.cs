using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>What steps wait for before they go on.</summary>
public readonly record struct AutoBotWait(string For, Func<bool> IsOver)
{
    /// <summary>Nothing is waited for: this is to be read at the end.</summary>
    public bool IsResult { get; private init; }

    public static AutoBotWait Tell(string result) => new(result, () => true) { IsResult = true };
}

/// <summary>Something that people do on the screens.</summary>
/// <param name="Name">Tells what did not happen.</param>
/// <param name="Open">The way there, as a button leads there. None for whoever does whatever comes.</param>
/// <param name="About">Parts of the names of what it is about: that is tapped more often than the rest.</param>
public sealed record AutoBotSequence(string Name, Action<IViewCommandExecutor>? Open, params string[] About)
{
    /// <summary>Whether the way is open. Without it the way itself does nothing then.</summary>
    public Func<UserProgression, bool>? IsOpen { get; init; }

    /// <summary>It is over with the last battle that was asked for.</summary>
    public bool IsFought { get; init; }

    /// <summary>So many taps lead the heroes of each battle before the computer takes over.</summary>
    public int TapsInBattle { get; init; }

    /// <summary>It is over when this number of the player's state has changed. Without one somebody just looks around.</summary>
    public Func<UserProgression, long>? Counts { get; init; }

    /// <summary>It is done step by step in place of taps.</summary>
    public Func<UserProgression, IEnumerable<AutoBotWait>>? Steps { get; init; }

    /// <summary>What the player is given, who might never come to it otherwise.</summary>
    public (ResourceType, int)[] Needs { get; init; } = [];

    /// <summary>The most that it takes, or how long somebody looks around.</summary>
    public int Taps { get; init; } = 40;

    public bool IsAbout(Touchable it) => About.Any(word => it.Name.AsSpan(it.Name.LastIndexOf('/') + 1).Contains(word, StringComparison.Ordinal));
}

/// <summary>What the automatic player is to do, one thing after the other.</summary>
public sealed record AutoBotProgram(string Name, string Help, params AutoBotSequence[] Sequences)
{
    private const int Enough = 400, AFewTaps = 15;

    /// <summary>It takes long, or needs what is not always there: whoever asks for all programs does not mean it.</summary>
    public bool IsOnlyByName { get; init; }

    /// <summary>Pages that players are sent to from elsewhere. Nothing happens when the way is closed.</summary>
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

    public static readonly AutoBotProgram Free = new("free", "whatever comes", new AutoBotSequence("another battle", null) { IsFought = true });

    /// <summary>Programs of one kind are found by what their names begin with, such as "server" for all that begin with "server-".</summary>
    public static IEnumerable<AutoBotProgram> Find(string name) => All.Where(it => it.Name == name || it.Name.StartsWith(name + '-', StringComparison.Ordinal));

    public static readonly AutoBotProgram[] All =
    [
        Free,
        new("campaign", "battles of the campaign", new AutoBotSequence("a battle of the campaign", it => it.ToCampaign(true, CampaignType.Standard), "Battle") { IsFought = true }),
        new("battles", "battles in which it leads the heroes for a while, taps whatever there is, and changes its mind",
            new AutoBotSequence("a battle of the campaign", it => it.ToCampaign(true, CampaignType.Standard), "Battle") { IsFought = true, TapsInBattle = 60 }),
        new("rewards", "what waits to be collected",
            new("the quests", it => it.ToQuests(true), "Claim"), new("the achievements", it => it.ToAchievements(), "Claim"), new("the inbox", it => it.ToInboxTab(true), "Claim"),
            new("the battle pass", it => it.ToBattlePass(true), "Claim")),
        new("heroes", "improves a hero, and looks for what that takes",
            new AutoBotSequence("an improvement of a hero", it => it.ToHeroCollectionTab(true), "Upgrade", "Apply", "Find", "Go", "Raid", "Craft", "Promote", "Ascend")
            {
                Counts = it => it.UnitProgression.GetAccumulatedPowerOfAllPlayerUnits(),
                Needs = [(ResourceType.gold, 100_000), (ResourceType.raidTicket, 50)], Taps = Enough,
            }),
        new("shop", "buys something",
            new AutoBotSequence("a purchase", it => it.ToStoreTab(true), "Buy", "Price") { Counts = it => it.resourceProgression.GetResourceAmount(ResourceType.gems), Needs = [(ResourceType.gems, 5_000)],
                Taps = Enough }),
        new("portal", "summons heroes",
            new AutoBotSequence("a summons", it => it.ToStoreTab(SummoningPortalScreen.DisplayLocation), "Summon")
            {
                Counts = it => it.resourceProgression.GetResourceAmount(ResourceType.summoningToken), Needs = [(ResourceType.summoningToken, 20)], Taps = Enough,
            }),
        new("events", "live events that have a page", [.. LiveEventFace.All.Select(Event), Place("the battle pass", it => it.ToBattlePass(true))]),
        new("modes", "the ways to play", new AutoBotSequence("the ways to play", it => it.ToBattleTab(true), "GameMode", "Event", "Battle") { Taps = 250, TapsInBattle = AFewTaps }),
        new("guild", "the guild, its boss and its war", new AutoBotSequence("the guild", it => it.ToGuildTab(true, GuildScreenTabType.Chat), "Guild", "Replay") { Taps = 150 }),
        new("places", "pages that are seldom seen", Places),
        new("developers", "the developers' menu, but for what ends the game", new AutoBotSequence("the developers' menu", it => it.ToDebugMenu()) { Taps = 400, TapsInBattle = AFewTaps }),
        .. ServerChecks.All, .. ServerChecks.Longer,
    ];

    private static AutoBotSequence Place(string name, Action<IViewCommandExecutor> open, Func<UserProgression, bool>? isOpen = null) => new(name, open, "Battle") { IsOpen = isOpen, TapsInBattle = AFewTaps };

    private static AutoBotSequence Event(LiveEventFace face) => new($"the event {face.Module}", face.Open, "Battle", "Start", "Claim", "Play")
    {
        IsOpen = it => face.IsUnlocked(it.FeatureUnlocker) && it.LiveEventsProgression.GetAllCurrentlyActiveLiveEvents().Exists(face.IsIn), Taps = 150, TapsInBattle = AFewTaps,
    };
}
