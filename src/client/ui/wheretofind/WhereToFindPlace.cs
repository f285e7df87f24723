/*
 * Turns the data about where a thing can be obtained into a place that the interface can show:
 * icon or picture, texts, openness, time left and the reason for a refusal. Control enters through
 * Of, which picks a builder by the type of the data; the builders share OfMode for modes behind a
 * power level, OfTeaser for announced events and Unless for refusals. Texts are not written while
 * a place is built: they are delegates that fill two labels later. IsOpen and TimeLeft are values
 * from the moment of building, whereas many Refuse delegates ask the player's progress again at a
 * tap.
 */
using Engine;
using KalnMeta;
using static KalnClient.KalnLocalization;

namespace KalnClient;

/// <summary>A place that gives something, with the name and the look that players know.</summary>
/// <param name="Sign">The icon of the theme.</param>
internal sealed record WhereToFindPlace(string Sign, Action<Localize, Localize> Texts)
{
    /// <summary>
    /// AllChestsOpen serves both as the short hint and as the message at a tap. NotYet answers a
    /// tap on a portal or event that the player has unlocked but cannot use at the moment.
    /// </summary>
    private const string NotYet = "UI/LootLocation_RequisitionNotDroppedFlyout", AllChestsOpen = "UI/LootLocation_TreasureBeachGameMode_AllOpen";
    /// <summary>
    /// A property rather than a constant, because the term comes from a call; it is asked for anew
    /// at each read.
    /// </summary>
    private static string NotReached => Ui.LootLocation_NotReached_Flyout();

    /// <summary>
    /// Joins two independent writers into the one delegate that Texts holds. Places whose
    /// description depends on the title, or that overwrite both labels together, use the primary
    /// constructor instead. The title is written first.
    /// </summary>
    public WhereToFindPlace(string sign, Action<Localize> title, Action<Localize> description) : this(sign, (first, second) =>
    {
        title(first);
        description(second);
    }) { }

    /// <summary>
    /// Both strings are localization terms that are looked up when the labels are filled, not
    /// finished texts.
    /// </summary>
    private WhereToFindPlace(string sign, string title, string description) : this(sign, text => text.Show(title), text => text.Show(description)) { }

    /// <summary>The id of a unit whose portrait is shown in place of the icon.</summary>
    public string? Face { get; init; }

    /// <summary>The id of a faction whose emblem is shown in place of the icon.</summary>
    public string? Faction { get; init; }

    /// <summary>A coloured picture that is shown in place of the icon.</summary>
    public Sprite? Picture { get; init; }

    /// <summary>Whether the player can go there now.</summary>
    public bool IsOpen { get; init; } = true;

    /// <summary>Called at each tap: returns the message that explains why the player cannot go there, or null if that is possible.</summary>
    public Func<Action<Localize>?> Refuse { get; init; } = () => null;

    /// <summary>Tells briefly what unlocks a locked mode; null for places that are not locked.</summary>
    public Action<Localize>? Opens { get; init; }

    /// <summary>The daily attempts of a battle; null if it has no limit.</summary>
    public ICampaignTokenProgression? Attempts { get; init; }
    /// <summary>
    /// Measured when the place is built, so it does not run down by itself. Null means that there
    /// is no time to show; with IsTeaser it counts to the opening instead of the end.
    /// </summary>
    public TimeSpan? TimeLeft { get; init; }

    /// <summary>Whether the place is only announced, so that the time tells when it opens.</summary>
    public bool IsTeaser { get; init; }

    /// <summary>Shows the chances of the other rewards that the place can give.</summary>
    public Action? ShowChances { get; init; }

    /// <summary>Whether the place gives the sought thing more often than usual.</summary>
    public bool IsFeatured { get; init; }

    /// <returns>Null for a kind of place that the game does not know.</returns>
    public static WhereToFindPlace? Of(WhereToFindLocationWidgetData data, MenuSystems menus)
    {
        // The lambdas and local functions below capture these two objects, not copies of their
        // answers, so a check that runs at a tap sees the progress of that moment.
        var (player, unlocked) = (menus.Player, menus.Player.FeatureUnlocker);
        // The type of the source object chooses the arm, and missing data falls to the last arm,
        // which gives null. An arm with a condition, such as quick links or the seasonal event
        // link, has to stay above the plain arm for the same type, which would otherwise take its
        // cases. A new kind of place needs its own arm here, or else callers get null for it. Part
        // indexes start at zero, so PartIndex 0 is shown as part 1.
        return data.WhereToFindData?.Source() switch
        {
            WhereToFind_CampaignBattleLocation_Data it => OfCampaignBattle(it, data, player),
            WhereToFind_CampaignChestLocation_Data it => new(
                "box", text => Ui.LootLocation_Campaign_Crate_Title(text, it.CampaignId, it.CampaignType, it.PartIndex + 1), Ui.LootLocation_Campaign_Crate_Description),

            WhereToFind_GuildBossLocation_Data when data.WhereToFindDataSource == WhereToFindDataSource.QuestQuickLinks => GuildBoss(MissionQuickLinks.PlayGuildBossLocation),
            WhereToFind_GuildBossLocation_Data => GuildBoss(With(Ui.LootLocation_GuildBossGameMode_Title, text => text.Show("UI/LootLocation_GuildBossGameMode_Battle_Description"))),
            WhereToFind_GuildBossCrateLocation_Data =>
                GuildBoss(With(Ui.LootLocation_GuildBossGameMode_Title, text => text.Show("UI/LootLocation_GuildBossGameMode_BossCrate_Description"))),
            WhereToFind_GuildBossSeasonCrateLocation_Data =>
                GuildBoss(With(Ui.LootLocation_GuildBossGameMode_Title, text => text.Show("UI/LootLocation_GuildBossGameMode_SeasonCrate_Description"))),
            WhereToFind_GuildBossGeneralRewardLocation_Data it =>
                GuildBoss(With(Ui.LootLocation_GuildBossGameMode_Title, text => Ui.LootLocation_GuildBoss_Description(text, it.ResourceCategory, it.ResourceType))),
            WhereToFind_TreasureBeachLocation_Data => TreasureBeach(MissionQuickLinks.PlayTreasureBeachLocation),
            WhereToFind_TreasureBeachGeneralRewardLocation_Data it =>
                AsLongAsThereAreChests(it.HasChests, TreasureBeach(With(Ui.LootLocation_TreasureBeachGameMode_Title, text => Ui.LootLocation_TreasureBeach_Description(text, it.ResourceCategory, it.ResourceType)))),
            WhereToFind_PvpLocation_Data => Pvp(MissionQuickLinks.PlayPvpLocation),
            WhereToFind_PvpGeneralRewardLocation_Data it =>
                Pvp(With(Ui.LootLocation_PvpGameMode_Title, text => Ui.LootLocation_Pvp_Description(text, it.ResourceCategory))),
            WhereToFind_PvpProgressChestLocation_Data => Pvp(With(Ui.LootLocation_PvpGameMode_Title, Ui.LootLocation_PvpGameMode_ProgressCrates_Description)),
            WhereToFind_PvpSeasonChestLocation_Data => Pvp(With(Ui.LootLocation_PvpGameMode_Title, Ui.LootLocation_PvpGameMode_SeasonCrates_Description)),
            WhereToFind_SyncPvpLocation_Data => SyncPvp(MissionQuickLinks.SyncPvpEventLocation),
            WhereToFind_SyncPvpProgressChestLocation_Data => SyncPvp(With(Ui.LootLocation_SyncPvpGameMode_Title, Ui.LootLocation_SyncPvpGameMode_ProgressCrates_Description)),
            WhereToFind_SyncPvpSeasonChestLocation_Data => SyncPvp(With(Ui.LootLocation_SyncPvpGameMode_Title, Ui.LootLocation_SyncPvpGameMode_SeasonCrates_Description)),
            WhereToFind_SyncPvpAllChestsLocation_Data => SyncPvp(With(Ui.LootLocation_SyncPvpGameMode_Title, Ui.LootLocation_SyncPvpGameMode_AllCrates_Description)),
            WhereToFind_WavesLocation_Data it => Waves(OfWaves(it)),
            WhereToFind_WavesProgressChestReward_Data => Waves(With(Ui.LootLocation_WavesGameMode_Title, Ui.LootLocation_Waves_Crates_Description)),

            WhereToFind_QuestLocation_Data { QuestModel: null, WhereToFindQuestLocation: WhereToFindQuestLocation.RegularQuest } when data.WhereToFindDataSource == WhereToFindDataSource.QuestQuickLinks =>
                new("quest", "UI/LootLocation_Quests_Title", "MissionQuickLinks/link_quests_description") { IsOpen = unlocked.HasUnlockedQuests() },
            WhereToFind_QuestLocation_Data it => OfQuest(it, player),
            WhereToFind_BattlePassRewardLocation_Data it => new(
                "medal", Pieces.TermOf(KalnLocalization.Ui.LootLocation_BattlePass_Title), "UI/LootLocation_BattlePass_Description" + (it.IsExtraPremiumReward ? "_ExtraPremium" : it.IsPremiumReward ? "_Premium" : ""))
            {
                IsOpen = unlocked.HasUnlockedBattlePass(), Opens = OpensAt(unlocked, unlocked.PowerLevelNeededToUnlockBattlePass),
                Refuse = Unless(unlocked.HasUnlockedBattlePass, WhatOpens(unlocked, text => KalnLocalization.BattlePass.BattlePassButton_LockedDescription(text, unlocked.PowerLevelNeededToUnlockBattlePass))),
            },
            WhereToFind_GuildQuestsLocation_Data => new("guild", "UI/LootLocation_GuildMissions_Title", "UI/LootLocation_GuildMissions_Description"),
            WhereToFind_GuildScreen_Data => new("guild", MissionQuickLinks.GuildScreen),
            WhereToFind_HeroDetailScreenOverview_Data => new("people", MissionQuickLinks.HeroDetailScreenOverview),
            WhereToFind_HeroDetailScreenOfSpecificHero_Data it => new("person", (title, text) => MissionQuickLinks.HeroDetailScreenOfSpecificHero(title, text, data)) { Face = it.UnitId },
            WhereToFind_ResourceCraftingLocation_Data => new("hammer", ResourceCrafting.WhereToFind_Title, ResourceCrafting.WhereToFind_Description),
            WhereToFind_ItemBurning_Data => new("fire", ResourceCrafting.WhereToFind_ItemBurning_Title, ResourceCrafting.WhereToFind_ItemBurning_Description),
            WhereToFind_ElderShopLocation_Data it => new("cart", "UI/LootLocation_ElderShop_Title", "UI/LootLocation_ElderShop_Description")
            {
                IsOpen = it.IsUnlocked(unlocked), Refuse = Unless(() => it.IsUnlocked(unlocked), "UI/ElderShop_ButtonFlyout_StillLocked"),
            },
            WhereToFind_GenericLocation_Data { OnGoToLink: ViewCommandExecutor.DeepLink_SeasonalEvent } it => OfMode(
                it.IconId ?? "", With(text => Write(text, it.TitleText), text => Write(text, it.DescriptionText)), unlocked, unlocked.HasUnlockedSeasonalEvent, unlocked.PowerLevelNeededToUnlockSeasonalEvent),
            WhereToFind_GenericLocation_Data it => new(it.IconId ?? "", text => Write(text, it.TitleText), text => Write(text, it.DescriptionText))
            {
                IsOpen = it.IsUnlocked(unlocked), Refuse = () => it.IsUnlocked(unlocked) ? null : text => Write(text, it.ButtonLockedText),
            },
            WhereToFind_OfferLocation_Data it => OfOffer(it.ShopProductWhereToFindResult, menus),

            WhereToFind_LinearHeroEventLocation_Data it => OfLinearHeroEvent(it, data, player),
            WhereToFind_LegendaryEventLocation_Data => new("crown", MissionQuickLinks.LegendaryEventLocation) { Faction = player.LegendaryEventProgression.GetFactionId() },
            WhereToFind_LegendaryEventOfSpecificUnitLocation_Data it => OfLegend(it, player),
            WhereToFind_HeroReleaseEventLocation_Data => OfHeroRelease(text => text.Show("UI/LootLocation_HeroReleaseEvent_Shards_Description")),
            WhereToFind_HeroReleaseEventCrateLocation_Data => OfHeroRelease(Ui.LootLocation_Event_Description),
            WhereToFind_HeroReleaseEventLeaderboardCrateLocation_Data => OfHeroRelease(text => text.Show("UI/LootLocation_HeroReleaseEvent_Ranking_Description")),
            WhereToFind_MachineOfWarEvent_Location_Data it => OfEvent(
                LiveEventFace.MachinesOfWar, player.MachinesOfWarEventProgression.GetLiveEventState(), "engine", MachinesOfWar.WhereToFind_Title,
                player.MachinesOfWarEventProgression.GetLiveEventState() != LiveEventState.Active ? MachinesOfWar.WhereToFind_Description_NoEvent
                : it.IsByTheWay ? text => text.Show("UI/LootLocation_MachinesOfWarEvent_Other_Description") : MachinesOfWar.WhereToFind_Description_RunningEvent),
            WhereToFind_HomeScreenEventLocation it => OfTeaser(
                new("gift", text => HomeScreenEvents.Name(text, it.Config.Theme ?? ""), text => Ui.LootLocation_HomeScreenEvent_Description(text, it.LiveEventState == LiveEventState.Teaser, it.Config.Theme ?? ""))
                {
                    Picture = HomeScreenEventWidget.GetPicture(it.Config.Theme ?? ""),
                },
                it.LiveEventState, it.TimeLeft, unlocked, it.Config.UnlockRequirements),
            WhereToFind_CampaignEventCrate it => new("chest", CampaignEvent.WhereToFind_Title_Crates, CampaignEvent.WhereToFind_Description_Crates) { TimeLeft = it.TimeLeft },
            WhereToFind_CampaignEventLocation it => new(
                it.BattleData.Config.Location.DifficultyMode == CampaignEventDifficultyMode.Extremis ? "fire" : "flag",
                text => CampaignEvent.WhereToFind_Title_Rewards(text, it.BattleData.Config.BattleId ?? "", it.BattleData.Config.Location.DifficultyMode), CampaignEvent.WhereToFind_Description_Rewards)
            {
                TimeLeft = it.TimeLeft, IsOpen = it.Enabled, Refuse = Unless(() => it.Enabled, NotReached),
            },
            WhereToFind_SummoningPortalLocation it => new(
                "magic", Ui.LootLocation_SummoningPortal_Title, text => Explain(text, it.UnmetDropRequirements, player, () => Ui.LootLocation_SummoningPortal_Description(text, it.ResourceCategory)))
            {
                // Null means that no requirement is left, and this alone opens the portal. The
                // refusal reads the property again at the tap, while the description names the
                // missing requirement through Explain.
                IsOpen = it.UnmetDropRequirements == null, Refuse = Unless(() => it.UnmetDropRequirements == null, NotYet),
            },
            WhereToFind_SummoningPortalEventLocation it => OfPortalEvent(it, player),
            WhereToFind_SummoningPortalProgressLocation => new("magic", Ui.LootLocation_SummoningPortalProgressRewards_Title, Ui.LootLocation_SummoningPortalProgressRewards_Description),
            _ => default(WhereToFindPlace),
        };

        // These local functions tie a mode's icon to its unlock rule, so that the arms above
        // differ in their texts alone. HasUnlockedWaves is passed without being called, because
        // OfMode needs it now for IsOpen and again at each tap.
        WhereToFindPlace Waves(Action<Localize, Localize> texts) => OfMode("wall", texts, unlocked, unlocked.HasUnlockedWaves, unlocked.PowerLevelNeededToUnlockWaves);
        WhereToFindPlace TreasureBeach(Action<Localize, Localize> texts) => OfMode("chest", texts, unlocked, unlocked.HasUnlockedTreasureBeach, unlocked.PowerLevelNeededToUnlockTreasureBeach);
        // A locked beach comes back unchanged, so that the player reads how to unlock it and not
        // that the chests are gone. An unlocked beach with chests is unchanged too. Only an
        // unlocked beach without chests becomes a closed copy, whose Refuse gives the message
        // without checking again; the place must be rebuilt once there are new chests.
        WhereToFindPlace AsLongAsThereAreChests(bool areThere, WhereToFindPlace beach) =>
            !beach.IsOpen || areThere ? beach : beach with { IsOpen = false, Opens = text => text.Show(AllChestsOpen), Refuse = () => text => text.Show(AllChestsOpen) };
        // HasUnlockedGuildBoss decides whether the mode is open, but the power level told to the
        // player is the one that unlocks guilds.
        WhereToFindPlace GuildBoss(Action<Localize, Localize> texts) => OfMode("devil", texts, unlocked, unlocked.HasUnlockedGuildBoss, unlocked.PowerLevelNeededToUnlockGuilds);
        WhereToFindPlace Pvp(Action<Localize, Localize> texts) => OfMode("trophy", texts, unlocked, unlocked.HasUnlockedPvp, unlocked.PowerLevelNeededToUnlockPvp);
        WhereToFindPlace SyncPvp(Action<Localize, Localize> texts) => OfMode("target", texts, unlocked, unlocked.HasUnlockedSyncPvp, unlocked.PowerLevelNeededToUnlockSyncPvp);
        // The emblem is added to the finished place, so it appears both while the event runs and
        // while it does not. The sources that use this differ in their description alone.
        WhereToFindPlace OfHeroRelease(Action<Localize> description) =>
            OfEvent(LiveEventFace.HeroRelease, player.HeroReleaseEventProgression.GetLiveEventState(), "star", Ui.LootLocation_HeroReleaseEvent_Title, description) with
            {
                Faction = player.HeroReleaseEventProgression.GetFactionId(),
            };
        // While the event is active, it follows the usual unlock rules of a mode. In any other
        // state it is closed whatever the player's level, has no unlock hint, and refuses every
        // tap with the same message. The state is a value from the moment of building, so an event
        // that starts later needs a new place.
        WhereToFindPlace OfEvent(LiveEventFace face, LiveEventState state, string sign, Action<Localize> title, Action<Localize> description) => state == LiveEventState.Active
            ? OfMode(sign, With(title, description), unlocked, () => face.IsUnlocked(unlocked), face.PowerLevel(unlocked))
            : new(sign, title, description) { IsOpen = false, Refuse = Unless(() => false, "UI/LootLocation_FutureLegendaryEvent_ButtonFlyOut") };
    }

    /// <summary>
    /// Does the same as the constructor with two writers, for helpers such as OfMode that take both
    /// texts as one delegate.
    /// </summary>
    private static Action<Localize, Localize> With(Action<Localize> title, Action<Localize> description) => (first, second) =>
    {
        title(first);
        description(second);
    };

    /// <summary>
    /// The term and its parameters are fixed when this is called; only the check of isOpen waits
    /// for the tap.
    /// </summary>
    private static Func<Action<Localize>?> Unless(Func<bool> isOpen, string term, params (string, object?)[] parameters) => Unless(isOpen, text => text.Show(term, parameters));
    /// <summary>
    /// The result asks isOpen at each call and returns null if the player may go. A mode that gets
    /// unlocked while its place is on the screen thus stops refusing without a rebuild, provided
    /// that the caller passed a live check and not a stored bool.
    /// </summary>
    private static Func<Action<Localize>?> Unless(Func<bool> isOpen, Action<Localize> why) => () => isOpen() ? null : why;

    /// <summary>Before the first campaign has come far enough, the power level alone unlocks nothing.</summary>
    private static Action<Localize> WhatOpens(IFeatureUnlocker unlocked, Action<Localize> power) => unlocked.CanDownloadDLC() ? power : KalnLocalization.Flyouts.UnlockCampaignAfterLevel15;

    /// <summary>Tells in a few words what unlocks a mode that needs this power level.</summary>
    private static Action<Localize> OpensAt(IFeatureUnlocker unlocked, KalnCore.Level powerLevel) => text =>
    {
        // Runs when the label is written, so it reflects the progress at that time. This is the
        // method of the button class, which gives a short term with parameters, not the WhatOpens
        // above, which chooses a full message. The middle value is not needed here.
        var (below, _, parameters) = APowerLevelGameModeButton.WhatOpens(unlocked, powerLevel);
        text.Show(below, parameters);
    };

    /// <summary>
    /// Calls isUnlocked once for IsOpen and hands the same delegate to Refuse for later taps. Opens
    /// is filled in for unlocked modes as well, so check IsOpen before showing it. The message for
    /// a tap is chosen here, between the campaign hint and the power level. Its term is named after
    /// waves but serves each mode built here.
    /// </summary>
    private static WhereToFindPlace OfMode(string sign, Action<Localize, Localize> texts, IFeatureUnlocker unlocked, Func<bool> isUnlocked, KalnCore.Level powerLevel) => new(sign, texts)
    {
        IsOpen = isUnlocked(),
        Opens = OpensAt(unlocked, powerLevel),
        Refuse = Unless(isUnlocked, WhatOpens(unlocked, text => Ui.LootLocation_Waves_NotReached_Flyout(text, powerLevel))),
    };

    /// <summary>
    /// Writes a text that arrives as data with its own parameters, as opposed to a term of the
    /// game. A null text empties the label instead of leaving the old content in it.
    /// </summary>
    private static void Write(Localize label, LocalizationData? text)
    {
        KalnCore.StringReplaceParameters parameters = new();
        // Missing parameters count as an empty list. If a name occurs twice, the later value wins.
        foreach (var (name, value) in text?.Parameters ?? []) parameters.AddOrReplaceParameter(name, value);
        SetRawTextWithComposition(label, text?.Text ?? "", parameters);
    }

    // Battles and quests

    private static WhereToFindPlace? OfCampaignBattle(WhereToFind_CampaignBattleLocation_Data it, WhereToFindLocationWidgetData data, UserProgression player)
    {
        var place = it.Location;
        // Without progress for this campaign there is no battle to describe, so the caller gets
        // null, just as for an unknown kind of place.
        if (player.campaignProgressions.GetCampaign(place.CampaignType, place.CampaignId) is not { } campaign) return null;
        // The attempts may be null, which means that the battle has no limit; the code below must
        // keep null apart from a count of zero.
        var (info, attempts) = (campaign.GetBattleInfo(place.LocationIndex), campaign.GetTokenProgression(place.LocationIndex));
        // The source decides the wording alone; icon, openness and refusal are the same for all
        // sources. For the easiest battle, 1 or 2 stars give the text for easy battles, while 0 or
        // 3 stars give the other text.
        return new("sword", it.Source switch
        {
            WhereToFindDataSource_Campaigns.LatestUnsolvedBattleOrLatestBattle => (title, text) => MissionQuickLinks.CampaignBattles_Latest(title, text, data),
            // If no battle that was won lacks a star, the place is the newest battle, which may be hard.
            WhereToFindDataSource_Campaigns.EasiestUnsolvedBattleOrLatestBattle => campaign.GetStarsOfLocation(place.LocationIndex) is 1 or 2
                ? (title, text) => MissionQuickLinks.CampaignBattles_Easy(title, text, data) : (title, text) => MissionQuickLinks.CampaignBattles_Other(title, text, data),
            WhereToFindDataSource_Campaigns.LatestThreeMedalBossBattleWithAttemptsLeft => (title, text) => MissionQuickLinks.RaidBattles_Shards(title, text, data),
            WhereToFindDataSource_Campaigns.LatestThreeMedalBattleWithANeededUpgradeWithAttemptsLeft => (title, text) => MissionQuickLinks.RaidBattles_Upgrades(title, text, data),
            _ => With(
                text => Ui.LootLocation_Battle_Title(text, place.LocationIndex, place.CampaignType),
                text => Ui.LootLocation_Battle_Description(text, place.CampaignId, place.CampaignType)),
        })
        {
            // The boss gives the portrait, or else the first enemy; with neither, the icon stays.
            // Attempts are hidden until the battle is reached. Refuse tests in this order: a
            // reached battle is refused only at exactly 0 attempts, and since null == 0 is false,
            // a battle without a limit passes. If the battle is not reached, an unlocked campaign
            // gives the general message and a locked one gives the message about that campaign.
            Face = (info.Boss ?? info.Enemies.FirstOrDefault())?.VisualId, IsOpen = it.IsLocationReached() && it.HasAttempts(), Attempts = it.IsLocationReached() ? attempts : null,
            Refuse = () =>
                it.IsLocationReached() ? attempts?.GetCurrentAmount() == 0 ? text => text.Show("UI/NotEnoughResources_campaignBattleTokens_Description") : null
                : player.FeatureUnlocker.HasUnlockedCampaign(place.CampaignType, place.CampaignId) ? text => text.Show(NotReached)
                : text => Ui.LootLocation_Campaign_NotReached_Flyout(text, place.CampaignType, place.CampaignId),
        };
    }

    /// <summary>
    /// Gives the texts alone; Waves in Of adds the icon and the unlock rule.
    /// </summary>
    private static Action<Localize, Localize> OfWaves(WhereToFind_WavesLocation_Data it) => it.LocationType switch
    {
        WhereToFindWavesLocationType.QuickLink => MissionQuickLinks.PlayWavesLocation,
        WhereToFindWavesLocationType.HonorYourHeroes => With(Ui.LootLocation_Waves_HonorYourHeroes_Title, text =>
        {
            // Shards belong to one hero, so the text gets the hero's id; other rewards are
            // described by the alliance.
            if (it.ResourceCategory == ResourceCategory.Shards) Ui.LootLocation_Waves_HonorYourHeroes_Shards_Description(text, it.HeroId ?? "");
            else Ui.LootLocation_Waves_HonorYourHeroes_Other_Description(text, it.GrandAllianceId ?? "");
        }),
        _ => With(Ui.LootLocation_WavesGameMode_Title, text =>
        {
            // This has to run before the check below, which reads the label's Term to find out
            // whether a description was found. If there is no alliance either, the label stays as
            // this call left it.
            Ui.LootLocation_Waves_Description(text, it.ResourceCategory ?? default, it.GrandAllianceId);
            // Without a description the text names at least the track.
            if (text.Term == NotLocalized && it.GrandAllianceId is { } alliance) text.Show(Ui.WavesTrackTerm(alliance));
        }),
    };

    /// <summary>
    /// The quest may be null: the description gets it as it is, and there is no time left to show.
    /// </summary>
    private static WhereToFindPlace OfQuest(WhereToFind_QuestLocation_Data it, UserProgression player)
    {
        var quest = it.QuestModel;
        // The time left is the end of a timed quest minus the server's time, so a wrong clock on
        // the device does not matter: valid until 12:00 at 10:30 gives 1:30 hours. Quests without
        // a time limit get null.
        return new(
            "quest",
            it.WhereToFindQuestLocation == WhereToFindQuestLocation.BattlePassQuest ? Ui.LootLocation_BattlePass_Title : Ui.LootLocation_Quests_Title,
            text => Ui.LootLocation_Quests_Shards_Description(text, it.WhereToFindQuestLocation, quest))
        {
            IsOpen = player.FeatureUnlocker.HasUnlockedQuests(),
            TimeLeft = quest?.IsTimedQuest() == true ? quest.GetValidUntil() - player.TimeSource.GetServerTimeUtcAsDateTime() : null,
        };
    }

    // The shop

    private static WhereToFindPlace OfOffer(ShopProductWhereToFindResult result, MenuSystems menus)
    {
        // The time is read once, so that the purchase state, the layout and the time left all
        // refer to the same moment.
        var (player, product, now) = (menus.Player, result.shopProduct, menus.Player.TimeSource.GetServerTimeUtcAsDateTime());
        // The global values can be missing. The comparisons with "!= true" below then act as if
        // the switches that hide the timer and the chances were off.
        var (products, values) = (player.productsProgression, Globals.Get()?.globalValues);
        // The cast throws if the player's configuration is of another type.
        var views = ((ViewsConfig)player.ViewsConfig).ProductViewsConfig;
        // The layout depends on the purchase state and may be null. A missing layout does not hide
        // the clock: only a layout whose timer text lacks TIME_LEFT does.
        var layout = views.FindLayout(product, result.displayLocation, product.GetPurchaseState(now));
        // An offer counts to the end of its sale, a merchant's product to the next change of the
        // goods, which is stored in Unix milliseconds. Other products, and a merchant without a
        // next change, get the default, which fails the test for more than zero below and so shows
        // no clock.
        var timeLeft = product switch
        {
            OfferProduct offer => offer.GetPurchasableTimeLeft(now),
            MerchantShopProduct => products.GetReplacementTimeForMerchant(products.GetMerchantIdFromDisplayLocation(result.displayLocation)) is { } next
                ? DateTimeOffset.FromUnixTimeMilliseconds(next.ToLong()).UtcDateTime - now : default,
            _ => default,
        };
        // The time is shown only if the shop shows it as well, so that it puts no pressure on the player.
        var hasClock = values?.hideTimerFromFindItemInOfferWidgets != true && timeLeft > TimeSpan.Zero && layout?.timerText.Contains("TIME_LEFT", StringComparison.Ordinal) != false;
        // IsOpen and Refuse keep their defaults, so an offer is never refused here. Chances are
        // offered only if the probability is below 1: at 0.25 the player can look up what else may
        // come, at 1 there is nothing else to tell. An offer lists its rewards, under its shop
        // name or else its translated key; products that are neither offers nor chests get no
        // action.
        return new(result.WhereToFindLocationConfig?.Icon ?? "store", Say)
        {
            TimeLeft = hasClock ? timeLeft : null,
            ShowChances = result.probability < 1 && values?.disableDropChanceUiInWhereToFind != true ? product switch
            {
                OfferProduct offer => () => menus.viewCommandExecutor.ShowDropChancesPopup(
                    offer.TryGetPossibleRewards(products, player.LootProgression) ?? [], Name() is { Length: > 0 } name ? name : GetTranslatedString(offer.localizationKey) ?? "", DropTablePopupVisualType.Offer),
                ChestShopProduct chest => () =>
                {
                    // The chest is looked up at the tap; if the product has none, nothing opens.
                    if (products.GetChestIdForProduct(chest.productId) is { } id) menus.viewCommandExecutor.ShowDropChancesPopup(id);
                },
                _ => null,
            } : null,
        };

        // Works in two passes. The first writes the usual texts; the second runs only with a
        // configuration for this place and overwrites both labels, using the usual description as
        // a parameter. The passes cannot be swapped, since the second reads the term that the
        // first has set.
        void Say(Localize title, Localize text)
        {
            // The term for the description is null for a merchant's reward, because Ui.RewardTitle
            // writes that one itself. A merchant's chest takes the name of the chest, and
            // everything else takes the key of the product.
            var (titleTerm, term) = product switch
            {
                MerchantShopProduct it => (Pieces.TermOf(KalnLocalization.Ui.ShopScreen_Categories_Title_Merchant),
                    it.reward != null ? null : it.chestId is { } chest ? products.GetChestNameLocalizationTerm(chest) : it.localizationKey),
                ChestShopProduct => (Pieces.TermOf(KalnLocalization.Ui.ShopScreen_Categories_Title_Chests), product.localizationKey),
                _ => (Pieces.TermOf(KalnLocalization.Ui.LootLocation_Offer_Title), product.localizationKey),
            };
            title.Show(titleTerm);
            var name = Name();
            // The name from the shop's views comes first and is already a finished text, so it is
            // written raw. A merchant's reward comes next, and the term is the last choice.
            if (name != "") SetRawText(text, name);
            else if (product is MerchantShopProduct { reward: { } reward }) Ui.RewardTitle(text, reward, player);
            else text.Show(term ?? "");
            // Without a configuration the usual texts stay as they are.
            if (result.WhereToFindLocationConfig is not { } config) return;
            // RewardTitleTerm fills "own"; its entries are then copied into "parameters" in the
            // form that the composed texts need. With a shop name, or for other products, "own"
            // stays empty and the loop adds nothing.
            KalnCore.StringReplaceParameters parameters = new(), own = new();
            // The texts of a place can use the parameters of the usual texts, such as the hero whose shards are sold.
            if (name == "" && product is MerchantShopProduct { reward: { } sold }) Ui.RewardTitleTerm(own, sold, player);
            // Each parameter is stored under its bare key and under the key in brackets, so that
            // either spelling works. A value that is itself a term is wrapped to be translated:
            // NAME with the value Units/a gives [term:Units/a] for both NAME and [NAME], if
            // Units/a has a translation. A plain value such as 5 stays 5.
            foreach (var (key, value) in own.stringParameters)
                foreach (var written in (ReadOnlySpan<string>)[key, $"[{key}]"]) parameters.AddOrReplaceParameter(written, HasValidTranslation(value) ? $"[term:{value}]" : value);
            // Added after the loop, so it replaces a parameter of the same name. It carries the
            // shop name, or else the term just written to the description, which is why this must
            // come before the label is overwritten below.
            parameters.AddOrReplaceParameter("header_text", name != "" ? name : text.Term);
            // A missing header or description in the configuration empties the label; the usual
            // text does not come back.
            SetRawTextWithComposition(title, config.Header ?? "", parameters);
            SetRawTextWithComposition(text, config.Description ?? "", parameters);
        }

        // An empty name means that the shop's views have none, and the callers then fall back to
        // other texts.
        string Name() => views.GetProductName(product.TryGetProductId(), result.displayLocation);
    }

    // Events

    /// <param name="needs">The requirements that unlock the event.</param>
    private static WhereToFindPlace OfTeaser(WhereToFindPlace place, LiveEventState state, TimeSpan timeLeft, IFeatureUnlocker unlocked, UnlockRequirements needs)
    {
        // Takes a finished place and lays the state of the event over it. A player can have
        // unlocked an event that is only announced, so the two conditions are kept apart to give
        // the right reason below.
        var (isUnlocked, isTeaser) = (unlocked.HasUnlockedHomeScreenEvents(needs), state == LiveEventState.Teaser);
        // The place passed in may be closed for its own reasons, such as unmet requirements of a
        // portal, and this must not reopen it.
        var isOpen = isUnlocked && place.IsOpen && !isTeaser;
        // Replaces the Refuse of the given place. A locked event tells what unlocks it; an
        // unlocked one that is closed says that it is not available yet. For example, an unlocked
        // teaser has IsOpen false, Opens null and the NotYet message. The check uses the stored
        // isOpen, so a later unlock needs a new place.
        return place with
        {
            TimeLeft = timeLeft, IsTeaser = isTeaser, IsOpen = isOpen, Opens = isUnlocked ? null : OpensAt(unlocked, needs.PowerLevel),
            Refuse = Unless(() => isOpen, isUnlocked ? text => text.Show(NotYet) : WhatOpens(unlocked, text => Ui.LootLocation_Waves_NotReached_Flyout(text, needs.PowerLevel))),
        };
    }

    /// <summary>
    /// Builds the portal with its own condition, the drop requirements, and lets OfTeaser add the
    /// state of the event, its time and its unlock rule.
    /// </summary>
    private static WhereToFindPlace OfPortalEvent(WhereToFind_SummoningPortalEventLocation it, UserProgression player)
    {
        // Without a configuration nothing is featured, the title falls back to that of the usual
        // portal, and the unlock requirements are a new, unfilled object.
        var isFeatured = it.ConfigModel?.featuredHeroes.Contains(it.RewardId) == true;
        return OfTeaser(
            new("magic", text => text.Show(it.ConfigModel?.nameKey ?? Pieces.TermOf(KalnLocalization.Ui.LootLocation_SummoningPortal_Title)), text => Explain(
                text, it.UnmetDropRequirements, player, () => Ui.LootLocation_SummoningPortalEvent_Description(text, it.LiveEventState == LiveEventState.Teaser, isFeatured)))
            {
                IsFeatured = isFeatured, IsOpen = it.UnmetDropRequirements == null,
            },
            it.LiveEventState, it.TimeRemaining, player.FeatureUnlocker,
            (it.ConfigModel is { } portal ? player.SummoningPortalEventProgression.GetUnlockRequirements(portal.liveEventId) : null) ?? new());
    }

    private static WhereToFindPlace OfLinearHeroEvent(WhereToFind_LinearHeroEventLocation_Data it, WhereToFindLocationWidgetData data, UserProgression player)
    {
        // The token object is kept and asked again at each tap, while isUnlocked is fixed here. A
        // missing hero becomes an empty id, because the text methods below take a string.
        var (hero, tokens, isUnlocked) = (it.LinearHeroEventProgression.GetHeroId() ?? "", it.LinearHeroEventProgression.GetBattleTokenProgression(), player.FeatureUnlocker.HasUnlockedLinearHeroEvent());
        // The view type changes the texts alone. A missing encounter or rarity is replaced by its
        // default, so that the general text can still be written.
        return new("sword", it.ViewType switch
        {
            LinearHeroEventLocationViewType.QuickLinks => (title, text) => MissionQuickLinks.LinearHeroEventLocation(title, text, data),
            LinearHeroEventLocationViewType.WhereToFind_Crates => With(text => LinearHeroEvent.LootLocation_Crate_Title(text, hero), text => LinearHeroEvent.LootLocation_Crate_Description(text, hero)),
            _ => With(
                text => LinearHeroEvent.LootLocation_Encounter_Title(text, hero, it.EncounterIndex ?? 0, it.Rarity ?? default),
                text => LinearHeroEvent.LootLocation_Encounter_Description(text, hero, it.EncounterIndex ?? 0)),
        })
        {
            // An empty id becomes null again, so that the icon is used and not a portrait without
            // a hero. An unlocked event refuses only while there are 0 tokens, which is checked at
            // the tap. A locked one refuses every tap and tells what unlocks it, whatever the
            // number of tokens.
            Face = hero == "" ? null : hero, IsOpen = isUnlocked && tokens.GetCurrentAmount() > 0,
            Opens = isUnlocked ? null : OpensAt(player.FeatureUnlocker, player.FeatureUnlocker.PowerLevelNeededToUnlockLinearHeroEvent),
            Refuse = isUnlocked ? Unless(() => tokens.GetCurrentAmount() > 0, EventTokens.GetReason(player, tokens, it.LinearHeroEventProgression.GetCurrentLiveEventId(), "UI/NotEnoughResources_HintAttempts"))
                : Unless(() => false, WhatOpens(player.FeatureUnlocker, text => Ui.GameMode_Screen_PowerLevel_Unlock(text, player.FeatureUnlocker.PowerLevelNeededToUnlockLinearHeroEvent))),
        };
    }

    /// <summary>A legendary event, which runs now or comes later. While it is only announced, and on its last day, nothing can be won there.</summary>
    private static WhereToFindPlace OfLegend(WhereToFind_LegendaryEventOfSpecificUnitLocation_Data it, UserProgression player)
    {
        var (legend, isUnlocked) = (it.LegendaryEventProgression, player.FeatureUnlocker.HasUnlockedLegendaryEvent());
        // Stays null if the unit cannot be unlocked in this event or if no run of the event is
        // visible. Null differs from Active, so both cases take the branch for a coming event.
        var liveEvent = legend.IsUnlockableUnit(it.EventHeroId) && legend.GetVisibleLiveEvent(out var visible, out _) ? visible : null;
        if (liveEvent?.GetState(player.TimeSource) != LiveEventState.Active)
        {
            // The name of the event is found through its faction, as a term; the description needs
            // the translated name, since it is inserted as a parameter.
            var name = $"HRE/name_LEG_{it.EventFactionId}";
            // This place cannot be entered, whatever the player has unlocked. It counts as a
            // teaser even if no run is visible yet; then there is no time to show, and the text
            // alone says that the event comes later.
            return new("crown", text => text.Show(name), text => text.Show("UI/LootLocation_FutureLegendaryEvent_Description", ("LEG_EVENT_NAME", GetTranslatedString(name))))
            {
                Face = it.EventHeroId, IsOpen = false, Refuse = Unless(() => false, "UI/LootLocation_FutureLegendaryEvent_ButtonFlyOut"),
                TimeLeft = liveEvent?.GetTeaserTimeLeft(player.TimeSource), IsTeaser = true,
            };
        }
        // Chosen once and used twice, so that the description and the refusal at a tap give the
        // same reason.
        var whatOpens = WhatOpens(player.FeatureUnlocker, text => Ui.GameMode_Screen_PowerLevel_Unlock(text, player.FeatureUnlocker.PowerLevelNeededToUnlockLegendaryEvent));
        (string, object?)[] run = [("AMOUNT", legend.GetHeroEventOrdinal()), ("MAX_AMOUNT", legend.GetHeroEventMaxRuns())];
        // The reasons are tested from the most basic one: a locked event tells what unlocks it,
        // even if the reward is in chests. Otherwise chests have their own text, and the rest name
        // the run: the second of three runs gives AMOUNT 2 and MAX_AMOUNT 3.
        return new("crown", text => KalnLocalization.Ui.LootLocation_LegendaryHeroReleaseEvent_Title(text, legend.GetHeroEventOrdinal(), legend.GetHeroEventMaxRuns()), text =>
        {
            if (!isUnlocked) whatOpens(text);
            else if (it.IsInChests) Ui.LootLocation_Event_Description(text);
            else text.Show("UI/LootLocation_LegendaryEvent_Description", run);
        })
        {
            Face = it.EventHeroId, IsOpen = isUnlocked, Refuse = Unless(() => isUnlocked, whatOpens),
        };
    }

    /// <summary>Tells why the player cannot win the reward yet, or else the usual text.</summary>
    private static void Explain(Localize text, RewardDropRequirements? unmet, UserProgression player, Action otherwise)
    {
        // Names one requirement, the first that is found, even if several are unmet: with a
        // missing hero and a campaign level, the text mentions the hero alone. The date comes last
        // and counts only if no campaign is required. Requirements that none of the branches can
        // name lead to the usual text, so the label is never left unwritten.
        if (unmet == null) otherwise();
        else if (!string.IsNullOrEmpty(unmet.offerCompleted.GetStringValue())) text.Show("UI/LootLocation_Requirement_OfferComplete");
        else if (!string.IsNullOrEmpty(unmet.heroUnlocked)) text.Show("UI/LootLocation_Requirement_HeroUnlocked");
        else if (unmet.heroEligibilityRequirements?.campaign is { } campaign)
            text.Show("UI/LootLocation_Requirement_CampaignLevel", ("CAMPAIGN", Ui.CampaignTitleTerm(campaign.campaignId ?? "", campaign.campaignType)), ("LEVEL", campaign.level));
        else if (unmet.heroEligibilityRequirements is { } requirements && DateOf(requirements) is { } date)
            text.Show("UI/LootLocation_Requirement_Date", ("DATE", Numbers.Write(DateTimeOffset.FromUnixTimeMilliseconds(date).UtcDateTime)));
        else otherwise();

        // A requirement can hold two dates, in Unix milliseconds, and the one that counts depends
        // on whether the player owns the hero. Without a hero the date for a hero that is not
        // unlocked is taken. A null date makes the branch above fail.
        long? DateOf(UnitEligibilityRequirements it) =>
            unmet.heroEligible is { } hero && player.UnitProgression.HasUnitUnlocked(hero) ? it.timestampIfHeroUnlocked : it.timestampIfHeroNotUnlocked;
    }
}
