namespace KalnBattle;

// Attacks that leave something behind, on those who suffer them, on those who deal them or on the ground. And who hides on what grows there.

public sealed class CursedTouchPreAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.PreAttack) & DSL.OwnerIsCaster;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddEffect(EffectType.Darkness, AbilityStateReference, DSL.TargetTiles) & DSL.AddEffect(EffectType.Cursed, AbilityStateReference, DSL.Target);
}

/// <summary>Harms only what lives.</summary>
public abstract class WoundingAbility(EventTriggerType trigger, EffectType effect) : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(trigger) & DSL.OwnerIsActor & !DSL.IsMechanical(DSL.Target) & !DSL.HasTrait(DSL.Target, UnitTrait.Object);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddEffect(effect, AbilityStateReference, DSL.Target);
}

public sealed class DragonSlashAbility() : WoundingAbility(EventTriggerType.NormalAttack, EffectType.Bleeding);
public sealed class PoisonPufferAbility() : WoundingAbility(EventTriggerType.PreAttack, EffectType.Poisoned);

/// <summary>Every blow in melee makes the owner angrier.</summary>
public sealed class HeroicRageAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.AttackDamageAttack) & DSL.OwnerIsTarget & DSL.IsMeleeAttack();

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddEffect(EffectType.HeroicRage_ExtraDmg, AbilityStateReference, DSL.Owner);
}

/// <summary>A critical shot sets fire to the owner's own tile.</summary>
public sealed class MegaShooterMisfireAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.AttackDamageAttack) & DSL.OwnerIsActor & DSL.AttackDamageIsCritical();

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddEffect(EffectType.Fire, AbilityStateReference, DSL.CasterTile);
}

/// <summary>The owner's regular attacks leave something on the tiles of those whom they strike.</summary>
public abstract class GroundAttackAbility(EffectType effect) : WithNormalAttackAbility
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddEffect(effect, AbilityStateReference, DSL.Tiles(DSL.Target));
}

public sealed class SpiderWebAttackAbility() : GroundAttackAbility(EffectType.SpiderWeb);
public sealed class OnFireAbility() : GroundAttackAbility(EffectType.Fire);
public sealed class ThornyVinesAbility() : GroundAttackAbility(EffectType.Vines);

/// <summary>Darkness grows around the owner wherever it stops.</summary>
public sealed class NightbannerAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.ArrivedAtFinalTile) & DSL.OwnerIsActor;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var dark = DSL.EntitiesOnTilesWithEffect(DSL.SurroundingTiles(DSL.CasterTile, includeCenter: false, Constant(Const.range)), EffectType.Darkness);
        return DSL.Foreach(dark, tile => Darken(DSL.PickRandomly(LitNeighbours(tile), 1))) + Darken(DSL.CasterTile);
    }

    private AbilityBehaviour Darken(TargetsSelector tile) => DSL.AddEffect(EffectType.Darkness, AbilityStateReference, tile);

    private TargetsSelector LitNeighbours(TargetsSelector tile) =>
        DSL.EntitiesOnTilesWithoutEffect(DSL.SurroundingTiles(tile, includeCenter: false) - DSL.CasterTile, EffectType.Darkness);
}

/// <summary>The owner hides as long as it stands among bushes.</summary>
public sealed class KalnConcealAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => (DSL.On(EventTriggerType.UnitPositionChanged_1) | DSL.OnOwnerAbilityInit) & DSL.OwnerIsActor;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var tiles = DSL.Tiles(DSL.Owner);
        var cover = DSL.EntitiesWithEffects(tiles, [EffectType.DryBush_DefenseBonus, EffectType.Shrub_BonusDefense]);
        var hidden = DSL.EntitiesWithEffects(DSL.Owner, [EffectType.Kaln_Concealed]);
        return DSL.AddEffect(EffectType.Kaln_Concealed, AbilityStateReference, DSL.Units(cover, unique: true) & (DSL.Owner - hidden))
            & DSL.RemoveEffect(DSL.Units(tiles - cover, unique: true) & hidden, EffectType.Kaln_Concealed);
    }
}

/// <summary>Harder to hit and to hurt from the first bush that it enters on. Its effects end when it leaves them.</summary>
public sealed class KalnCamouflageAbility : BaseTriggeredAbility
{
    // Before a move, the tiles of the caster are those to which it leads.
    protected override IAbilityTrigger CreateTrigger() =>
        (DSL.OnOwnerAbilityInit | (DSL.On(EventTriggerType.PreUnitMove) & DSL.OwnerIsCaster & DSL.AmountIsZero(HidingTiles(DSL.Caster))))
        & DSL.AmountIsEqualOrGreater(HidingTiles(DSL.CasterTile), DSL.One);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddEffect(EffectType.Camouflage_DmgReduction, AbilityStateReference, DSL.Owner)
        & DSL.AddStaticStatModifierEffectToOwner(EffectType.Camouflage_Evade, StatType.EvasionChance, Constant(Const.defensePct));

    private TargetsSelector HidingTiles(TargetsSelector source) => CamouflageDmgReductionEffect.GetHidingTiles(DSL, source);
}

/// <summary>Leaves nothing behind when the match is over.</summary>
public sealed class DragonFlyAwayAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.MatchEnd);
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.RemoveEffect(DSL.Tiles(DSL.Owner));
}
