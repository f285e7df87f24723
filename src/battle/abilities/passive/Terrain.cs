namespace KalnBattle;

// What tiles do. The owner is the tile.

/// <summary>Breaks as soon as the unit that stands on it has left or died.</summary>
public sealed class BrokenIceAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger()
    {
        var hasDied = DSL.OnDeath(triggerOnOverkill: true, triggerOnSteppable: false);
        var hasLeft = DSL.On(EventTriggerType.UnitPositionChanged_2) & !DSL.TriggeringAbilityIs(ActiveAbilityType.TheQuickening);
        return DSL.On(EventTriggerType.MatchInit) |
            ((hasDied | hasLeft) & DSL.IsOwnerEmpty & !DSL.HasTrait(DSL.Target, UnitTrait.Steppable) & DSL.OwnerIsCasterTile);
    }

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        triggerType == EventTriggerType.MatchInit ? DSL.AddBlockEnteringUnitsEffect() : AddToOwner(EffectType.BrokenIceBlocker);
}

/// <summary>Puts something onto the tile before the battle, for good.</summary>
public abstract class TerrainAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.MatchInit);

    protected AbilityBehaviour ChangeDefence(EffectType effect) =>
        DSL.AddStaticStatModifierEffectToOwner(effect, StatType.Defense, Constant(Const.DefenseBonus));
}

public sealed class DryBushAbility : TerrainAbility
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        AddToOwner(EffectType.DryBush_DefenseBonus);
}

/// <summary>A burning bush may set those beside it on fire.</summary>
public sealed class DryBushFireSpreadAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.TurnStart_EnvironmentEffects) & DSL.HasEffect(DSL.Owner, EffectType.Fire);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.Maybe(
        tile => DSL.AddEffect(EffectType.Fire, AbilityStateReference, null, tile),
        DSL.EntitiesWithoutEffects(
            DSL.TilesWithTriggeredAbility(DSL.AdjacentTiles(DSL.Owner), TriggeredAbilityType.DryBushFireSpread), [EffectType.Fire]),
        Constant(Const.spreadProbability));
}

/// <summary>Has the numbers for the damage of effects, and does nothing by itself.</summary>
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

/// <summary>Others look for tiles that have it.</summary>
public sealed class TeleportTileAbility : FiredPart
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.Nothing();
}

public sealed class ThornsBlockMovementAbility : TerrainAbility
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddBlockEnteringUnitsEffect() & ChangeDefence(EffectType.Thorns_DefenseReduction);
}

/// <summary>Gives an effect to units that come onto the tile, unless they are too big for it.</summary>
public abstract class CoverAbility(EffectType cover, List<UnitTrait> blockingTraits) : BaseTriggeredAbility
{
    protected TargetsSelector UnitsThatNeedEffect() =>
        DSL.UnitsWithoutTraits(DSL.EntitiesWithoutEffects(DSL.Units(DSL.Owner, unique: true), [cover]), blockingTraits);

    protected override IAbilityTrigger CreateTrigger() => DSL.On(
        EventTriggerType.MatchInit, EventTriggerType.UnitPositionChanged_1, EventTriggerType.UnitRevived, EventTriggerType.UnitResurrected);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddEffect(cover, AbilityStateReference, null, UnitsThatNeedEffect());

    protected static bool IsUnitAffected(IEnumerable<UnitTrait> traits, List<UnitTrait> blockingTraits)
    {
        foreach (var trait in traits)
            if (blockingTraits.Contains(trait))
                return false;
        return true;
    }
}

public sealed class LightCoverAbility() : CoverAbility(EffectType.LightCover, BLOCKING_TRAITS)
{
    public static readonly List<UnitTrait> BLOCKING_TRAITS = [UnitTrait.BigTarget, UnitTrait.Vehicle, UnitTrait.Mounted];

    public static bool IsUnitAffected(IEnumerable<UnitTrait> traits) => IsUnitAffected(traits, BLOCKING_TRAITS);

    protected override IAbilityTrigger CreateTrigger() => (AbilityTrigger)base.CreateTrigger() & DSL.AmountIsGreaterThanZero(UnitsThatNeedEffect());
}

public sealed class TrenchAbility() : CoverAbility(EffectType.Trench, BLOCKING_TRAITS)
{
    public static readonly List<UnitTrait> BLOCKING_TRAITS = [UnitTrait.BigTarget, UnitTrait.Vehicle];

    public static bool IsUnitAffected(IEnumerable<UnitTrait> traits) => IsUnitAffected(traits, BLOCKING_TRAITS);
}

// What some kinds of damage do to tiles, wherever they are dealt. Each holder of one of these reacts to all of it.

/// <summary>Sets the tiles of the victim on fire. What burns already does not light another fire.</summary>
public sealed class OnFireDamageAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.DamageTaken) & DSL.DamageProfileHasTrait(DamageTrait.OnFire) & !DSL.TriggeringEffectIs(EffectType.Fire);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddEffect(EffectType.Fire, AbilityStateReference, null, DSL.Tiles(DSL.Target));
}

/// <summary>The first hit of an attack that hurts may contaminate the tiles of the victim.</summary>
public sealed class OnToxicDamageAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.DamageTaken) & DSL.DamageProfileHasTrait(DamageTrait.OnToxic) & !DSL.TriggeringEffectIs(EffectType.Contaminated);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.If(
        DSL.IsFirstDamagingHitInSeries() & DSL.Maybe(DSL.ConfigConst(TriggeredAbilityType.OnToxicDamageAbility, Const.chance)),
        DSL.AddEffect(EffectType.Contaminated, AbilityStateReference, null, DSL.Tiles(DSL.Target)));
}

public sealed class OnScorvDamageAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.MatchInit);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddEffect(EffectType.Scorv_ExtraDmg, AbilityStateReference, null, DSL.First(DSL.AllTiles(), 1));
}

/// <summary>Fire hurts those who stand in it when their turn starts.</summary>
public sealed class EnvFireTileAbility : BaseTriggeredAbility
{
    private TargetsSelector BurningTiles => DSL.EntitiesWithEffects(DSL.AllTiles(), [EffectType.Fire]);

    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.TurnStart_EnvironmentEffects) & DSL.AmountIsGreaterThanZero(BurningTiles);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var units = DSL.UnitsWithoutTraits(DSL.CurrentTurnUnits(), [UnitTrait.Steppable, UnitTrait.Immune]);
        var damage = DSL.PercentageOf(
            DSL.StatAmount(DSL.ActiveTarget, StatType.Health, StatPart.Maximum), DSL.ConfigConst(TriggeredAbilityType.EnvFireTileDamage, Const.hpPct));
        return DSL.Foreach(
            units & DSL.Units(BurningTiles, unique: true),
            DSL.AttackWithAbilityDamage(
                DSL.Tiles(DSL.ActiveTarget), DSL.ActiveTarget, damage, EffectType.Fire,
                new AbilityDamageBehaviourOptions { DamageProfile = DSL.Direct(DamageProfileType.Flame) }));
    }
}
