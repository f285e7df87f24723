using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>A battle against wave after wave, for points.</summary>
/// <param name="LastHighScore">0 before the first battle.</param>
/// <param name="MaxScore">Where the bar of points ends. Damage counts besides, so that the best get more.</param>
/// <param name="ReinforcementShieldPct">Of all shields together.</param>
/// <param name="LiveEventId">None when a developer tries a set of battles.</param>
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
