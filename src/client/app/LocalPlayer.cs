using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>The one who plays on this machine, without a server, and how far the campaigns have been won.</summary>
public sealed class LocalPlayer
{
    const int LAST_CAMPAIGN_LEVEL_IN_CLIENT = 15, UpgradesOfRank = 6;

    readonly GameConfigDto _config;
    readonly GlobalConfigDto _global;
    readonly LocalMerchants _merchants;
    readonly LocalQuests _quests;
    readonly ContentBattles _battles;
    readonly string? _folder;
    readonly UserProgressionData _data;
    readonly IUserProgressionSave _save = new MockUserProgressionSave();
    readonly TimeSource _timeSource = new();
    readonly TimeScheduler _timeScheduler;
    UserProgression? _progression;

    /// <param name="folder">Holds the player's state; without one nothing is kept.</param>
    public LocalPlayer(GameContent content, string? folder)
    {
        (_config, _global, _battles, _folder) = (content.Config, content.Global, new(content), folder);
        _timeScheduler = new(_timeSource);
        if (folder is null)
        {
            _data = new();
            _data.Reset();
            UserProgression.SetInitialValues(_data, _config);
        }
        else
        {
            UserProgressionDataLoader loader = new(UserProgressionDataLoader.LOCAL_ENVIRONMENT, new ConsoleLogger(), folder: folder);
            (_data, var isNew) = loader.LoadOrCreate();
            loader.InitModel(_data, isNew, _config);
            _save = new UserProgressionSave(_data, loader);
        }
        _merchants = new(content.Server, _config, new LootCalculator(_config, new ConsoleLogger()), _timeSource, _data.products);
        _quests = new(content.Server, _config, _timeSource, _data.quests);
        // No other state will come.
        _data.didGetPlayerStateOnce = true;
    }

    /// <summary>What works on the player's state. Nobody hears what it tells the server.</summary>
    public UserProgression Progression => _progression ??= CreateProgression();

    /// <summary>Once a frame. Writes what has changed.</summary>
    public void Update()
    {
        _progression?.Update();
        _save.Update();
        _timeScheduler.Update();
    }

    /// <summary>The first one that was never won, or the last; counts from 1 through all campaigns.</summary>
    public int NextBattle
    {
        get
        {
            var battles = Battles.ToList();
            var next = battles.FindIndex(battle => _data.campaigns.GetOrAdd(battle.Type, battle.Campaign) is var campaign
                && !(campaign.HasLevel(battle.Index) && campaign.GetLevel(battle.Index).GetWins() > 0));
            return next < 0 ? battles.Count : next + 1;
        }
    }

    IEnumerable<(CampaignType Type, CampaignBattlesConfig Campaign, int Index)> Battles =>
        _config.battles.campaigns.OrderBy(type => type.Key).SelectMany(type => type.Value.SelectMany(campaign => campaign.battles.Select((_, i) => (type.Key, campaign, i))));

    /// <summary>A battle by its number, which counts from 1 through all campaigns.</summary>
    public (CampaignType Type, CampaignBattlesConfig Campaign, int Index) GetBattle(int number) => Battles.ElementAt(number - 1);

    public CampaignBattlesConfig GetCampaign(CampaignType type, string campaignId) => _config.battles.campaigns[type].Find(campaign => campaign.id == campaignId)!;

    /// <summary>Heroes who fought in the last battle that had as many places.</summary>
    public IReadOnlyList<string> GetLineup(int number) => Progression.UnitProgression.GetBattleLineup(LineupKey(number));

    /// <summary>Is written at once: nobody wants to win a battle twice.</summary>
    /// <param name="stars">None after a defeat.</param>
    /// <param name="hasLightningVictory">It was won quickly.</param>
    /// <param name="xp">What each hero who fought gained.</param>
    /// <param name="statistics">What happened, for quests.</param>
    /// <returns>What the battle gave.</returns>
    public LootResult EndBattle(int number, int stars, bool hasLightningVictory, Dictionary<string, int> xp, IBattleStatisticQuery statistics, bool hasGivenUp = false)
    {
        var (type, config, index) = Battles.ElementAt(number - 1);
        var opened = _data.campaigns.GetOrAdd(type, config);
        while (!opened.HasLevel(index)) opened.AddLevelAndMarkAsUnreached(config.battles[opened.GetNextLocationIndex()].maxAttempts != null);
        opened.MarkLastLevelAsReached();
        _data.campaigns.lastPlayedCampaignId[type] = config.id;

        var campaign = Progression.campaignProgressions.GetCampaign(type, config.id)!;
        // What only the server asks for stays empty.
        BattleEnd end = new(new(), statistics, [], [], xp);
        var loot = stars > 0
            ? campaign.CompleteLocation(end, index, stars, hasLightningVictory, 0, 0)
            : campaign.FailLocation(end, index, hasGivenUp);
        campaign.MarkAllPendingLocationsAsReached();
        if (xp.Count > 0) Progression.UnitProgression.SetBattleLineupLocally(LineupKey(number), [.. xp.Keys]);
        loot.Rewards.AddRange(GoOn());
        return loot;
    }

    /// <summary>Does what there is no other place for yet: heroes are improved, and campaigns and power levels are claimed.</summary>
    /// <returns>What the levels gave.</returns>
    public List<LootReward> GoOn()
    {
        ImproveHeroes();
        foreach (var campaign in Progression.campaignProgressions.IterateOverAllCampaigns())
            if (campaign.HasPendingUnlock()) campaign.UnlockCampaign();
        List<LootReward> rewards = [];
        while (Progression.playerProgression.HasUnclaimedPowerLevelUp()) rewards.AddRange(Progression.playerProgression.ClaimPowerLevelUp());
        _save.SaveImmediately(UserProgressionSaveType.All);
        return rewards;
    }

    string LineupKey(int number) => $"{Battles.ElementAt(number - 1).Campaign.id}_{_battles.Campaign[number - 1].spawnpoints}";

    /// <summary>Until there is a place where players improve their heroes, new ones join at once, nobody's level stays at its limit, and upgrades go where they fit, first to those who have the fewest.</summary>
    void ImproveHeroes()
    {
        var units = Progression.UnitProgression;
        units.UnlockAllPendingUnits();
        var heroes = _data.units.GetUnits().ToList();
        foreach (var hero in heroes.Where(hero => units.GetXpForUnit(hero.unitId).HasReachedMaxLevel && hero.progressionIndex < units.GetMaxProgressionLevel(hero.unitId))) hero.Evolve();
        while (heroes.OrderBy(hero => hero.rank * UpgradesOfRank + hero.upgrades.Count).Any(ImproveOnce)) { }

        bool ImproveOnce(IUnitProgressData hero)
        {
            if (units.IsPendingEvolveOrAscent(hero.unitId))
            {
                units.AscentOrEvolveOrUnlockUnit(hero.unitId);
                return true;
            }
            if (units.IsPendingPromotion(hero.unitId))
            {
                units.PromoteUnit(hero.unitId);
                hero.UpgradePrimaryAbility();
                hero.UpgradeSecondaryAbility();
                return true;
            }
            var slot = units.GetUpgradesForUnit(hero.unitId).FindIndex(upgrade => !upgrade.Applied && units.CanUpgradeBeApplied(hero.unitId, upgrade.Index) == OperationRequirements.Ready);
            if (slot >= 0) units.ApplyUpgrade(hero.unitId, slot);
            return slot >= 0;
        }
    }

    /// <summary>Answers those who wait for it; here there is nobody to refuse anything.</summary>
    object? Accept(string operation, object?[] arguments)
    {
        switch (operation)
        {
            case nameof(IGameEventService.StartSyncPvpLocation) or nameof(IGameEventService.FinishBattlePass) or nameof(IGameEventService.StartTreasureBeachLocation)
                or nameof(IGameEventService.StartCampaignEventLocation):
                (arguments[^1] as EventCallback)?.Invoke(null);
                break;
            case nameof(IGameEventService.StartWavesLocation): (arguments[^1] as EventCallback<StartWavesLocationResponseDto>)?.Invoke(null, null); break;
            case nameof(IGameEventService.GetMerchantProducts):
                _merchants.GetMerchantProducts((string)arguments[0]!, arguments[1] is true || arguments[2] is true, (EventCallback<GetMerchantProductsResponseDto>?)arguments[3]);
                break;
            case nameof(IGameEventService.FetchQuests): _quests.FetchQuests((EventCallback<FetchQuestsResponseDto>?)arguments[0]); break;
            case nameof(IGameEventService.ReplaceQuest): _quests.ReplaceQuest((QuestId)arguments[0]!, (EventCallback<ReplaceQuestResponseDto>?)arguments[1]); break;
            case nameof(IGameEventService.PurchaseMerchantProduct): _merchants.PurchaseMerchantProduct((string)arguments[2]!, (MerchantProductId)arguments[1]!); break;
        }
        return null;
    }

    UserProgression CreateProgression()
    {
        UserProgression progression = NewProgression(FeatureUnlockerProxy.New());
        progression.playerProgression.SetDefaultPlayerNameIfNeeded();
        progression.productsProgression.FetchMerchantProductsIfNeeded();
        progression.questProgression.DoInitialFetchOfState(checkForQuestUnlock: false);
        progression.UnitProgression.OnNewUnitsAdded += progression.whereToFindUtil.BuildRewardLocationCache;
        // Badges keep their answers until something changes.
        if (_folder is not null) GlobalEvents.AddGameStateUpdatedPerFrameAction(UserProgressionSaveType.All, progression.ImprovementCalculator.Invalidate);
        return progression;
    }

    UserProgression NewProgression(FeatureUnlockerProxy unlocker) => new(
        Answers.Create<IGameEventService>(Accept), Placeholder.Of<IPlayerEventService>(), _data, _config, _global, Placeholder.Of<ITracking>(), _save,
        Placeholder.Of<IFeatureUnlockerSettings>(), Placeholder.Of<IDebugSettings>(), new ConsoleLogger(), new RandomGenerator(), _timeSource, _timeScheduler,
        Placeholder.Of<IChannelManager>(), unlocker, Placeholder.Of<IGameServices>(), Placeholder.Of<IDeviceData>(), Placeholder.Of<INewsfeedManager>(),
        Placeholder.Of<IAdsManager>(), _folder is null ? Placeholder.Of<IHashedProgressionSaveLoad>() : new HashedProgressionSaveLoad(_folder), null,
        devBuild: false, showAds: false, Placeholder.Of<ICampaignProgressionSettings>(), LAST_CAMPAIGN_LEVEL_IN_CLIENT,
        new ViewsConfig(unlocker.Object), new ActiveBuildSettings().GetBattleVersion(ignore: false));
}
