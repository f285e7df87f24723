using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>The data of a survival battle, in which wave after wave brings points.</summary>
/// <param name="LastHighScore">The best score so far; 0 before the first battle.</param>
/// <param name="MaxScore">The score at which the bar ends. Damage brings additional points, so that the best players get more.</param>
/// <param name="ReinforcementShieldPct">The strength of all reinforcement shields together.</param>
/// <param name="LiveEventId">The event; null when a developer tries a set of battles.</param>
public sealed record SurvivalBattleData(
    SurvivalEventModuleData.SurvivalConfigDto SurvivalBattleConfigDto,
    BattleSetConfigDto BattleSetConfig,
    List<string> AllowedUnits,
    List<string> UnlockedUnits,
    int LastHighScore,
    int MaxScore,
    int ReinforcementShields,
    int ReinforcementShieldPct,
    int FeaturedHeroBoostPct,
    LiveEventId? LiveEventId,
    Dictionary<Rarity, Dictionary<ItemStat, int>>? FeaturedHeroStatOverrides);
