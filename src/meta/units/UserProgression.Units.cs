/*
 * Creates the unit progression and its two formulas on first access and keeps them, each paired
 * with a callback that passes it new configuration, so the same instances stay in use.
 */
namespace KalnMeta;

public partial interface IPlayerFeatures
{
    IUnitProgression UnitProgression { get; }
}

public partial class UserProgression
{
    private StatsFormula UnitStats => field ??= Make(() => new StatsFormula(Config, ItemStats), it => new() { Config = it.UpdateConfig });

    private BremPowerFormula UnitPower => field ??= Make(() => new BremPowerFormula(Config.units), it => new() { Config = config => it.UpdateConfig(config.units) });

    /// <summary>
    /// Reading UnitStats and UnitPower here creates both formulas first if nothing has asked for
    /// them yet.
    /// </summary>
    public IUnitProgression UnitProgression => field ??= Make(
        () => new UnitProgression(
            Data.units, this, Config.units, _rules.Global.guildBoss?.unitSets, Config.units.damageProfiles, Config.globalValues, _services, UnitStats, UnitPower),
        it => new()
        {
            Config = config => it.UpdateConfig(config.units, config.globalValues),
            GlobalConfig = config => it.UpdateGlobalConfig(config.guildBoss?.unitSets),
        });
}
