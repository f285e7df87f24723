/*
 * Creates the loot services on first access and keeps each in its property. Make gets a factory
 * and a set of hooks: Meet hands over other features, and Config passes on a changed config. The
 * other two services take LootCalculator in their factories, so they depend on it being there
 * first.
 */
namespace KalnMeta;

public partial interface IPlayerFeatures
{
    ILootProgression LootProgression { get; }
    IDropChanceCalculator DropChanceCalculator { get; }
}

public partial class UserProgression
{
    /// <summary>
    /// LootProgression needs the calculator in its constructor, so the way back goes through
    /// Initialize in Meet; reading LootProgression in this factory would close a circle.
    /// </summary>
    public ILootCalculator LootCalculator => field ??= Make(
        () => new LootCalculator(Config, _services.Logger),
        it => new() { Meet = () => it.Initialize(LootProgression), Config = it.UpdateConfig });

    /// <summary>
    /// The four config values passed to the constructor have to match those passed to UpdateConfig,
    /// or a changed config would reach only some of them.
    /// </summary>
    public ILootProgression LootProgression => field ??= Make(
        () => new LootProgression(
            Data.loot, LootCalculator, _services, questProgression, NewPlayerBoostProgression, Config.units.heroConversion, Config.units.heroConversionMoW,
            Config.loot, Config.globalValues.lightningVictoryBonus, TieredRewardLiveEventModulesHandler),
        it => new()
        {
            Meet = () => it.Initialize(
                this, new StaminaRewardHandler(
                    staminaProgression, LinearHeroEventProgression, LegendaryEventProgression, MachinesOfWarEventProgression, pvpProgression, WavesProgression,
                    TreasureBeachProgression, _services.Logger, LiveEventsSurvivalModuleProgression, SeasonalEventProgression),
                Made<IResourceBonusCalculator>(), Made<IRewardBonusCalculator>()),
            Config = config => it.UpdateConfig(
                config.units.heroConversion, config.units.heroConversionMoW, config.loot, config.globalValues.lightningVictoryBonus),
        });

    public IDropChanceCalculator DropChanceCalculator => field ??= Make(
        () => new DropChanceCalculator(
            LootCalculator, playerProgression, productsProgression, UnitProgression, LootProgression, Config, NewPlayerBoostProgression),
        it => new() { Config = it.UpdateConfig });
}
