using KalnBattle;

namespace KalnClient;

/// <summary>Exceptions of single abilities and effects in how they are shown.</summary>
public static class StaticAbilityVisualRules
{
    /// <summary>Whether a change of this effect's level is worth a word.</summary>
    public static bool IsShowingLevelFlyout(EffectType effect) => effect != EffectType.BossAdjutant;

    /// <summary>The ability whose visuals and icon stand for this one.</summary>
    public static TriggeredAbilityType CorrectAbilityIdForVisualsAndIcon(TriggeredAbilityType abilityType) => abilityType switch
    {
        TriggeredAbilityType.PowerUp_HeroSpawn_OlbrechtPraetor or TriggeredAbilityType.PowerUp_HeroSpawn_SwordChampion => TriggeredAbilityType.PowerUp_HeroSpawn,
        _ => abilityType,
    };
}
