/*
 * Creates the player's campaign and event progressions when they are first asked for and keeps
 * each in its property's backing field. Make receives a factory and a set of hooks, through which
 * a new configuration, a reset or the start reaches the finished object. The progressions share
 * BattleServices, which in turn asks for BattleReconciliationProgression. At its start, that one
 * settles a battle left over from an earlier session, either by keeping it in Data.syncPvp or by
 * charging its costs.
 */
using KalnBattle;

namespace KalnMeta;

public partial interface IPlayerFeatures
{
    ICampaignProgressions campaignProgressions { get; }
    ICampaignEventProgression CampaignEventProgression { get; }
    IMachinesOfWarEventProgression MachinesOfWarEventProgression { get; }
    IWavesProgression WavesProgression { get; }
    ITreasureBeachProgression TreasureBeachProgression { get; }
    IBattleReconciliationProgression BattleReconciliationProgression { get; }
}

public partial class UserProgression
{
    /// <summary>
    /// Reading this also creates BattleReconciliationProgression, so that property's factory must
    /// not ask for BattleServices, or the two would call each other without end.
    /// </summary>
    private BattleServices BattleServices => field ??= new(
        UnitProgression, LootProgression, productsProgression, resourceProgression, BattlePassProgression, Trackers, BattleReconciliationProgression,
        OnlineFeatureDecider);

    private TutorialStatusTool Tutorials => field ??= new(FeatureUnlocker);

    /// <summary>
    /// The factory reads Config only once. Later configurations arrive through the Config hook,
    /// which has to pass the same parts as the constructor call.
    /// </summary>
    private CampaignProgressions Campaigns => field ??= Make(
        () => new CampaignProgressions(
            Data.campaigns, Config.battles.campaigns, Config.globalValues, BattleServices, _services, staminaProgression, FeatureUnlocker,
            HeroReleaseEventProgression, Tutorials, _device.ChecksServer),
        it => new() { Config = config => it.UpdateConfigs(config.battles.campaigns, config.globalValues), Reset = it.Reset });

    public ICampaignProgressions campaignProgressions => Campaigns;

    public ICampaignEventProgression CampaignEventProgression => field ??= Make(
        () => new CampaignEventProgression(
            TieredProgressRewardsProgression, LiveEventsProgression, _services, Config.battles.campaigns, BattleServices, Config.globalValues,
            HeroReleaseEventProgression, Tutorials, staminaProgression),
        it => new() { Config = config => it.UpdateConfig(config.globalValues, config.battles.campaigns) });

    /// <summary>
    /// UnitProgression is not among the constructor's arguments; it is handed over in the Meet hook
    /// through Init.
    /// </summary>
    public IMachinesOfWarEventProgression MachinesOfWarEventProgression => field ??= Make(
        () => new MachinesOfWarEventProgression(
            LiveEventsProgression, _services, LiveEventsStaminaProgression, LootProgression, FeatureUnlocker, productsProgression, Trackers,
            BattlePassProgression, BattleReconciliationProgression, resourceProgression, ModifierProgression),
        it => new() { Meet = () => it.Init(UnitProgression) });

    public IWavesProgression WavesProgression => field ??= Make(
        () => new WavesProgression(Data.waves, BattleServices, _services, FeatureUnlocker, InboxProgression, Config.battles.waves, Config.globalValues),
        it => new() { Config = config => it.UpdateConfig(config.battles.waves, config.globalValues), Reset = it.Reset });

    public ITreasureBeachProgression TreasureBeachProgression => field ??= Make(
        () => new TreasureBeachProgression(Data.treasureBeach, BattleServices, _services, Config.battles.treasureBeach, Config.globalValues),
        it => new() { Config = config => it.UpdateConfig(config.battles.treasureBeach, config.globalValues), Reset = it.Reset });

    /// <summary>
    /// One loaded object serves the progression, its hooks and PayForLeftBattle, so all of them see
    /// the same left battle.
    /// </summary>
    private BattleReconciliationProgressionData ReconciliationData => field ??= BattleReconciliationProgressionData.Load(_state.Files);

    public IBattleReconciliationProgression BattleReconciliationProgression => field ??= Make(
        () => new BattleReconciliationProgression(ReconciliationData, _services.Logger, _services.Time, _services.Server),
        it => new()
        {
            Start = () =>
            {
                // If syncPvp keeps the battle, nothing is charged here. The record is cleared only
                // after the save, so that the battle is not dropped before its kept copy is
                // written.
                if (Data.syncPvp.TryKeep(ReconciliationData))
                {
                    // The game may end again before the next save.
                    _state.Save.SaveImmediately(UserProgressionSaveType.All);
                    ReconciliationData.Reset();
                }
                else PayForLeftBattle();
                // Init follows in both cases, after the left battle has been read. This work sits
                // in the Start hook because paying can create MachinesOfWarEventProgression, whose
                // constructor needs this property; inside the factory the backing field would
                // still be empty and creation would recurse.
                it.Init();
            },
            Reset = ReconciliationData.Reset,
        });

    /// <summary>A battle that was left by ending the game still costs what it had used by then: ammunition is gone, and heroes keep their wounds.</summary>
    private void PayForLeftBattle()
    {
        // Without a battleId no battle was left, and there is nothing to pay.
        if (ReconciliationData is not { battleId: not null } left) return;
        // Ammunition is charged whatever the game mode; missing munitions count as 0.
        resourceProgression.ReduceResourceLocally(ResourceType.machinesOfWarAmmo, left.munitions?.ammoUsed ?? 0);
        if (left.gameMode == GameMode.MachinesOfWarEvent) MachinesOfWarEventProgression.KeepWounds(left.heroDetails ?? []);
    }
}
