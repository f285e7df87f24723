/*
 * Abilities that belong to the battlefield rather than to a fighter. TerrainAbility fixes the
 * trigger at MatchInit, so its subclasses supply only the effect, through AddToOwner or
 * ChangeDefence. TrenchAbility instead hands its effect and traits to CoverAbility, and two
 * FiredPart classes return an empty behaviour. OnScorvDamageAbility uses the same event without
 * the shared base.
 */
namespace KalnBattle;

/// <summary>Base of terrain abilities, which add permanent effects to their tile before the battle.</summary>
public abstract class TerrainAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.MatchInit);

    /// <summary>
    /// Shrubs and thorns both pass through here, one for a bonus and one for a reduction. Nothing
    /// is negated on the way, so the sign has to come from the DefenseBonus constant.
    /// </summary>
    protected AbilityBehaviour ChangeDefence(EffectType effect) =>
        DSL.AddStaticStatModifierEffectToOwner(effect, StatType.Defense, Constant(Const.DefenseBonus));
}

public sealed class DryBushAbility : TerrainAbility
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        AddToOwner(EffectType.DryBush_DefenseBonus);
}

/// <summary>Has no behaviour: it holds the configuration for the damage of effects.</summary>
public sealed class EffectDamageAbility : FiredPart
{
    public override AttackRangeType GetAttackRangeType() => AttackRangeType.None;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.Nothing();
}

public sealed class FirstAidHealAbility : TerrainAbility
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => AddToOwner(EffectType.FirstAidHeal);
}

public sealed class ShrubBonusDefenseAbility : TerrainAbility
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        ChangeDefence(EffectType.Shrub_BonusDefense);
}

/// <summary>Has no behaviour: it marks tiles with a teleporter.</summary>
public sealed class TeleportTileAbility : FiredPart
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.Nothing();
}

public sealed class ThornsBlockMovementAbility : TerrainAbility
{
    /// <summary>
    /// Thorns do two things at once: they add the effect that blocks entering units and change the
    /// defence.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddBlockEnteringUnitsEffect() & ChangeDefence(EffectType.Thorns_DefenseReduction);
}

public sealed class TrenchAbility() : CoverAbility(EffectType.Trench, BLOCKING_TRAITS)
{
    /// <summary>
    /// The constructor and IsUnitAffected both read this list, so a trait added here reaches the
    /// cover effect and the static check together.
    /// </summary>
    public static readonly List<UnitTrait> BLOCKING_TRAITS = [UnitTrait.BigTarget, UnitTrait.Vehicle];

    /// <summary>
    /// Static, so that callers can test a set of traits without an ability instance.
    /// </summary>
    public static bool IsUnitAffected(IEnumerable<UnitTrait> traits) => IsUnitAffected(traits, BLOCKING_TRAITS);
}

public sealed class OnScorvDamageAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.MatchInit);

    /// <summary>
    /// A single tile, the first of the map, carries the effect, so it is added once and not per
    /// tile. Null stands where other calls name the owner.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddEffect(EffectType.Scorv_ExtraDmg, AbilityStateReference, null, DSL.First(DSL.AllTiles(), 1));
}
