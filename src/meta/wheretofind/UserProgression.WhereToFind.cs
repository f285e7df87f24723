/*
 * Creates the two helpers for reward places and defeat tips when they are first read and keeps
 * them in their backing fields. Make receives a factory and the handlers through which a new
 * configuration reaches the existing helper.
 */
namespace KalnMeta;

public partial interface IPlayerFeatures
{
    IWhereToFindUtil whereToFindUtil { get; }
    IDefeatTipsUtil DefeatTipsUtilUtil { get; }
}

public partial class UserProgression
{
    public IWhereToFindUtil whereToFindUtil => field ??= Make(
        () => new WhereToFindUtil(this, _services.Logger, LootCalculator, Data.guildBoss, _services.Time, ViewsConfig, Config),
        it => new() { Config = it.UpdateConfig, AfterConfig = it.PostUpdateConfig });

    /// <summary>
    /// Reading whereToFindUtil in the factory creates that helper first if need be.
    /// </summary>
    public IDefeatTipsUtil DefeatTipsUtilUtil => field ??= Make(
        () => new DefeatTipsUtil(
            _services.Logger, campaignProgressions, ImprovementCalculator, UnitProgression, resourceProgression, whereToFindUtil, FeatureUnlocker,
            TreasureBeachProgression, guildBossProgression, playerProgression, Config.defeatTips),
        it => new() { Config = config => it.UpdateConfig(config.defeatTips) });
}
