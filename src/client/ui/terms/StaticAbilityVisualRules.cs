using KalnBattle;

namespace KalnClient;

/// <summary>Special rules for showing certain abilities and effects.</summary>
public static class StaticAbilityVisualRules
{
    /// <summary>The abilities that are shown before the hit on the target that they protect.</summary>
    public static readonly IReadOnlyCollection<TriggeredAbilityType> AbilityGroupsToExecuteBeforeHit = [TriggeredAbilityType.SaviorProtocols];

    public static bool IsAbilityGroupSourceEligibleToBeExecutedBeforeHit(string? abilityGroupSource) =>
        AbilityGroupsToExecuteBeforeHit.Any(ability => ability.ToString() == abilityGroupSource);

    /// <summary>Whether a message is shown when the level of this effect changes.</summary>
    public static bool IsShowingLevelFlyout(EffectType effect) => effect != EffectType.BossAdjutant;
    public static bool IsPowerUpShowingFlyoutWhenCollected(TriggeredAbilityType abilityType) => abilityType != TriggeredAbilityType.PowerUp_Resurrect;

    /// <summary>The id of the ability whose texts are used for this one.</summary>
    public static string CorrectAbilityIdForLoca(string abilityId) => abilityId switch
    {
        nameof(ActiveAbilityType.Repair_GalvanicField) => nameof(ActiveAbilityType.Repair),
        nameof(ActiveAbilityType.Heal_TwistedScience) => nameof(ActiveAbilityType.Heal),
        _ => abilityId,
    };

    /// <summary>The ability whose visuals and icon are used for this one.</summary>
    public static TriggeredAbilityType CorrectAbilityIdForVisualsAndIcon(TriggeredAbilityType abilityType) => abilityType switch
    {
        TriggeredAbilityType.PowerUp_HeroSpawn_OlbrechtPraetor or TriggeredAbilityType.PowerUp_HeroSpawn_SwordChampion => TriggeredAbilityType.PowerUp_HeroSpawn,
        _ => abilityType,
    };
}
