using KalnBattle;

namespace KalnClient;

/// <summary>Exceptions of single abilities and effects in how they are shown.</summary>
public static class StaticAbilityVisualRules
{
    /// <summary>What is seen before the hit on the target that it stands before.</summary>
    public static readonly IReadOnlyCollection<TriggeredAbilityType> AbilityGroupsToExecuteBeforeHit = [TriggeredAbilityType.SaviorProtocols];

    public static bool IsAbilityGroupSourceEligibleToBeExecutedBeforeHit(string? abilityGroupSource) =>
        AbilityGroupsToExecuteBeforeHit.Any(ability => ability.ToString() == abilityGroupSource);

    /// <summary>Whether a change of this effect's level is worth a word.</summary>
    public static bool IsShowingLevelFlyout(EffectType effect) => effect != EffectType.BossAdjutant;
    public static bool IsPowerUpShowingFlyoutWhenCollected(TriggeredAbilityType abilityType) => abilityType != TriggeredAbilityType.PowerUp_Resurrect;

    /// <summary>The ability whose texts stand for this one.</summary>
    public static string CorrectAbilityIdForLoca(string abilityId) => abilityId switch
    {
        nameof(ActiveAbilityType.Repair_GalvanicField) => nameof(ActiveAbilityType.Repair),
        nameof(ActiveAbilityType.Heal_TwistedScience) => nameof(ActiveAbilityType.Heal),
        _ => abilityId,
    };

    /// <summary>The ability whose visuals and icon stand for this one.</summary>
    public static TriggeredAbilityType CorrectAbilityIdForVisualsAndIcon(TriggeredAbilityType abilityType) => abilityType switch
    {
        TriggeredAbilityType.PowerUp_HeroSpawn_OlbrechtPraetor or TriggeredAbilityType.PowerUp_HeroSpawn_SwordChampion => TriggeredAbilityType.PowerUp_HeroSpawn,
        _ => abilityType,
    };
}
