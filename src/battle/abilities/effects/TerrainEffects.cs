/*
 * Most effects here build on BlockTileMovementEffect, which enters a blocker in the movement
 * component of a tile when applied and takes it out when reverted. Vines and webs add sub-effects
 * beside the blocker, which find their victims through the units on the owning tile. Other effects
 * belong to units and look up the terrain under the owner or the target each time. Camouflage and
 * cover also watch movement, and remove themselves when the way leads out of their terrain.
 */
namespace KalnBattle;

// What lies on tiles, and what it does to those who stand there. The owner is the tile unless a unit spreads the effect.

/// <summary>Tiles under it stop others. One that a unit spreads stops only its enemies.</summary>
public abstract class BlockTileMovementEffect(
    TileBlockingType tileBlockingType = TileBlockingType.Enter, AbilityOrEffect? sourceAbility = null, UnitAffinity? affinity = null)
    : BonusEffect(sourceAbility, affinity: affinity)
{
    protected override bool CanBeImmuneTo => true;

    /// <summary>
    /// Blockers are keyed by the id of the effect, so several effects can block one tile side by
    /// side. A unit as owner gives the id of its player, while a tile as owner gives NO_ENTITY and
    /// so takes no side. The exceptions are looked up by effect type, so a subclass gets its own
    /// from the battle rules without any code here.
    /// </summary>
    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect) =>
        target.GetComponent<TileMovementComponent>().Blockers.Add(effect.Id, new()
        {
            PlayerId = owner.IsUnit() ? owner.GetCurrentOwnerEntityId() : EntityId.NO_ENTITY,
            EffectId = effect.Id,
            Type = tileBlockingType,
            ExceptAffinity = StaticBattleRules.Effect.ExceptAffinity(EffectType),
            ExceptTraits = StaticBattleRules.Effect.NotBlockingMovementOfTraits(EffectType),
        });

    /// <summary>
    /// Takes out the entry of this effect only; the tile stays blocked while another effect still
    /// has one.
    /// </summary>
    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect) =>
        target.GetComponent<TileMovementComponent>().Blockers.Remove(effect.Id);
}

public sealed class BlockEnteringUnitsTileEffect : BlockTileMovementEffect
{
    private static readonly RefreshEffectTrigger[] _refreshTriggers = [RefreshEffectTrigger.EffectsChanged];

    protected override RefreshEffectTrigger[] GetRefreshTriggers() => _refreshTriggers;
}

public sealed class FireEffect() : BlockTileMovementEffect(sourceAbility: TriggeredAbilityType.EnvFireTileDamage, affinity: UnitAffinity.Red)
{
    /// <summary>
    /// Fire has no effect while its tile can't be walked on.
    /// </summary>
    protected override AbilityTrigger ActiveWhen => DSL.IsWalkable(DSL.Owner);
}

/// <summary>Critical hits on whoever stands there do more damage.</summary>
public sealed class IceEffect() : BlockTileMovementEffect(affinity: UnitAffinity.Blue)
{
    /// <summary>
    /// The bonus is a share of the critical damage stat, not of the damage dealt: with a stat of 50
    /// and a configured 20 percent it is 10. The hit must be critical, and the target must stand on
    /// this tile and not be immune.
    /// </summary>
    protected override EffectBonus? AttackDamage => Plus(
        DSL.PercentageOf(DSL.StatAmount(DSL.Caster, StatType.CriticalDamage), BattleNumber(EffectConfigType.IceCritDmgBonusPct)),
        DSL.AttackDamageIsCritical() & DSL.Contains(DSL.Units(DSL.Owner, unique: true), DSL.Target) & !TargetHas(UnitTrait.Immune));
}

public sealed class VineEffect() : BlockTileMovementEffect(sourceAbility: TriggeredAbilityType.VinesTileDamage, affinity: UnitAffinity.Green)
{
    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect)
    {
        // The base call enters the blocker. Without it the vines would still hurt, but no longer
        // hinder movement into the tile.
        base.ApplyInternal(owner, target, effect);
        AddSubEffectWithSameTurns(effect, target, EffectType.Vines_Damage);
    }
}

/// <summary>Vines hold whoever stands in them, and hurt them at the start of their turn.</summary>
public sealed class VineDamageEffect() : BaseEffect(TriggeredAbilityType.VinesTileDamage, affinity: UnitAffinity.Green)
{
    /// <summary>
    /// The trigger, the targets and the damage all use this one selector, so whoever is held is
    /// also the one who is hurt.
    /// </summary>
    private TargetsSelector Caught => DSL.Units(DSL.Owner, unique: true);

    protected override bool CanBeImmuneTo => true;
    protected override TargetsSelector Targets => Caught;

    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect) =>
        AddSubEffectWithSameTurns(effect, target, EffectType.Vines_BlockMovement);

    /// <summary>
    /// The tile must have a unit and the turn must be that unit's, so it isn't hurt when the other
    /// side begins its turn.
    /// </summary>
    protected override AbilityTrigger ReactsWhen => DSL.On(EventTriggerType.TurnStart_EnvironmentEffects) & DSL.HasUnit(DSL.Owner) & DSL.IsTurnOf(Caught);
    public override TargetsSelector TargetExecuteFor() => Caught;

    /// <summary>
    /// The damage is a share of initial health and so doesn't shrink with wounds: a unit that began
    /// with 40 loses 4 each time at 10 percent. The owner's tiles are cut down to one for the first
    /// argument.
    /// </summary>
    protected override AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities) =>
        DSL.AttackWithAbilityDamage(
            DSL.First(DSL.Tiles(DSL.Owner), 1), Caught,
            DSL.PercentageOf(DSL.StatAmount(Caught, StatType.Health, StatPart.Initial), Constant(Const.hpPct)), EffectType, DamageType.Physical);
}

/// <summary>
/// Only a blocker with an affinity; who may pass regardless comes from the battle rules for its
/// effect type.
/// </summary>
public sealed class DarknessEffect() : BlockTileMovementEffect(affinity: UnitAffinity.Black);

/// <summary>The tiles that the mine lies on.</summary>
public sealed class LandMineBlockTileMovementEffect() : BlockTileMovementEffect(sourceAbility: TriggeredAbilityType.LandMine)
{
    /// <summary>
    /// The targets must be tiles, because the base class looks for a movement component of tiles on
    /// each of them.
    /// </summary>
    protected override TargetsSelector Targets => DSL.Tiles(DSL.Owner);
}

/// <summary>The tiles in reach of the pole.</summary>
public sealed class PolearmZoneOfControlEffect : BlockTileMovementEffect
{
    /// <summary>
    /// Measured from the caster and not from the owner. The caster's own tile isn't asked for, only
    /// those beside it.
    /// </summary>
    protected override TargetsSelector Targets => DSL.AdjacentTiles(DSL.Caster);
}

/// <summary>Holds those who stand in it, weakens their defence, and tears when one of them leaves or dies.</summary>
public sealed class SpiderWebEffect()
    : BlockTileMovementEffect(TileBlockingType.EnterAndExit, TriggeredAbilityType.SpiderWebDefenseBonus, UnitAffinity.Green)
{
    /// <summary>
    /// Flying and green units don't count as affected. The method is static because the defence
    /// reduction of the web asks the same question, and the two must agree.
    /// </summary>
    public static AbilityTrigger IsUnitAffectedTrigger(DSLFactory dsl, TargetsSelector unit) =>
        !dsl.IsLikeFlying(unit) & !dsl.HasAffinity(unit, UnitAffinity.Green);

    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect)
    {
        base.ApplyInternal(owner, target, effect);
        // The amount travels with the sub-effect, since a static modifier reads it from its own
        // component and not from the configuration.
        AddSubEffectWithSameTurns(
            effect, target,
            AddStatModifierEffectBehaviour.StatModifierBuilder(
                isDynamic: false, StatType.Defense, Config.GetNumberConstant(Const.DefenseBonus), isHidden: false),
            EffectType.SpiderWeb_DefenseReduction);
    }

    /// <summary>
    /// The web tears in two cases, when a unit moves and this is the caster's tile, or when a unit
    /// dies on it, even by overkill. Both need an affected unit, so a flying or green one leaves
    /// the web whole.
    /// </summary>
    protected override AbilityTrigger ReactsWhen =>
        ((DSL.On(EventTriggerType.UnitPositionChanged_2) & DSL.OwnerIsCasterTile) |
            (DSL.OnDeath(triggerOnOverkill: true, triggerOnSteppable: false) & DSL.AreEqual(DSL.Owner, DSL.Tiles(DSL.Target)))) &
        IsUnitAffectedTrigger(DSL, DSL.Target);

    public override TargetsSelector TargetExecuteFor() => DSL.Units(DSL.Owner, unique: true);

    protected override AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities) =>
        GetRemoveEffectBehaviour(effect);
}

/// <summary>Changes the defence of the units on the tile, by what whoever adds it says.</summary>
public abstract class TileDefenceEffect(AbilityOrEffect? sourceAbility = null) : StaticStatModifierEffect(sourceAbility)
{
    protected override TargetsSelector Targets => DSL.Units(DSL.Owner, unique: true);
}

/// <summary>
/// Needs no code: the amount comes with the effect when it is added, and the targets are the units
/// on the tile.
/// </summary>
public sealed class ShrubBonusDefenseEffect : TileDefenceEffect;

public sealed class ThornsDefenseReductionEffect : TileDefenceEffect
{
    /// <summary>
    /// Narrows the selection of the base class instead of replacing it, so these are still units on
    /// the tile, but without the immune ones.
    /// </summary>
    protected override TargetsSelector Targets => DSL.UnitsWithoutTrait(base.Targets, UnitTrait.Immune);
}

public sealed class SpiderWebDefenseReductionEffect() : TileDefenceEffect(TriggeredAbilityType.SpiderWebDefenseBonus)
{
    // The condition looks at the tile, so that units suffer which the web does not hold.
    protected override TargetsSelector Targets => DSL.FromTrigger(base.Targets, SpiderWebEffect.IsUnitAffectedTrigger(DSL, DSL.Owner));
}

/// <summary>The ice is gone, and with it whatever else lay on the tile.</summary>
public sealed class BrokenIceBlockerEffect : BaseEffect
{
    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect)
    {
        // Sets the type of the tile itself instead of adding a blocker, so the exceptions by
        // player, affinity or trait that a blocker carries don't come into it.
        target.GetComponent<TileMovementComponent>().WalkableType = WalkableType.Blocking;
        ExecuteBehaviour(DSL.RemoveEffect(DSL.Entity(target), replaceableEffectType: ReplaceableEffectType.TileEffect), default);
    }

    /// <summary>
    /// Writes a fixed value and not a remembered one. The effects that were removed from the tile
    /// don't come back.
    /// </summary>
    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect) =>
        target.GetComponent<TileMovementComponent>().WalkableType = WalkableType.Walkable;
}

/// <summary>Heals whoever begins a turn there.</summary>
public sealed class FirstAidHealEffect() : BaseEffect(TriggeredAbilityType.FirstAidHeal)
{
    private TargetsSelector Patients => DSL.Units(DSL.Owner, unique: true);

    protected override TargetsSelector Targets => Patients;
    protected override AbilityTrigger ReactsWhen => DSL.On(EventTriggerType.TurnStart_Other) & DSL.IsTurnOf(Patients);

    protected override AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities)
    {
        // Immune units can still set off the reaction but are left out of the healing here. The
        // intersection with the units of the current turn keeps the healing to those whose turn it
        // is. The amount is a share of maximum health, so 20 percent of 50 heals 10 however badly
        // the unit is hurt.
        var patients = DSL.UnitsWithoutTrait(Patients, UnitTrait.Immune);
        return DSL.Heal(
            DSL.Tiles(patients), DSL.CurrentTurnUnits() & patients,
            DSL.PercentageOf(DSL.StatAmount(patients, StatType.Health, StatPart.Maximum), Constant(Const.HealPercentage)), new() { HealerIsTile = true });
    }
}

/// <summary>Against shots. The configured percentage has its sign.</summary>
public sealed class DryBush_DefenseBonusEffect() : BonusEffect(TriggeredAbilityType.DryBushDefenseBonus)
{
    /// <summary>
    /// A constant of -25 makes shots at a unit on this tile a quarter weaker, while a positive one
    /// would make them stronger.
    /// </summary>
    protected override EffectBonus? AttackDamage =>
        PercentMore(Constant(Const.DefenseBonus), DSL.AreEqual(DSL.Owner, DSL.Tiles(DSL.Target)) & DSL.IsRangedAttack(), by: DSL.Owner);
}

/// <summary>Against those who stand in vines or webs.</summary>
public sealed class ThornyVinesExtraDmgEffect() : BonusEffect(TriggeredAbilityType.ThornyVines)
{
    /// <summary>
    /// The number of effects found is only compared with zero, so a target in both vines and webs
    /// gives the same bonus as one in vines alone.
    /// </summary>
    protected override EffectBonus? AttackDamage => Plus(
        Variable(Var.extraDmg),
        DSL.OwnerIsActor & DSL.AmountIsGreaterThanZero(DSL.EntitiesWithEffects(DSL.Tiles(DSL.Target), [EffectType.Vines, EffectType.SpiderWeb])),
        by: DSL.Caster) with { AbilityOrEffect = null };
}

/// <summary>Against those who stand in webs.</summary>
public sealed class SpiderWebExtraDamageEffect() : BonusEffect(TriggeredAbilityType.SpiderWeb)
{
    /// <summary>
    /// The webs serve twice, as the condition and as the source named for the bonus.
    /// </summary>
    protected override EffectBonus? AttackDamage =>
        Plus(Variable(Var.extraDmg), OwnerAttacks & DSL.AmountIsGreaterThanZero(WebsOfTarget), by: WebsOfTarget);

    private TargetsSelector WebsOfTarget => DSL.EntitiesWithEffects(DSL.Tiles(DSL.Target), [EffectType.SpiderWeb]);
}

/// <summary>Only while the unit stands in a shrub or a dry bush. It ends when the unit goes to another place.</summary>
public sealed class CamouflageDmgReductionEffect() : BonusEffect(TriggeredAbilityType.Camouflage)
{
    protected override TargetsSelector Targets => CreateTargetSelector(DSL);
    protected override EffectBonus? AttackDamage => Plus(DSL.Negative(Variable(Var.dmgReduction)), OwnerIsAttacked, by: DSL.Caster) with { AbilityOrEffect = null };

    protected override List<ITriggeredAbility>? CreateHandleTriggerAbilitiesInternal(AbilityEntities entities, IEntity effect, EventTriggerType triggerType) =>
        CreateHandleTriggerAbilities(DSL, effect, triggerType);

    /// <summary>
    /// A tile with both a shrub and a dry bush is counted twice. That does no harm, as callers only
    /// test for zero or ask for unique units.
    /// </summary>
    public static TargetsSelector GetHidingTiles(DSLFactory dsl, ITargetsSelector source) =>
        dsl.EntitiesWithEffects(dsl.Tiles(source), [EffectType.Shrub_BonusDefense]) +
        dsl.EntitiesWithEffects(dsl.Tiles(source), [EffectType.DryBush_DefenseBonus]);

    /// <summary>
    /// Goes from the owner to the hiding places on its tiles and back to the units there, so it is
    /// empty when the owner stands in the open.
    /// </summary>
    public static TargetsSelector CreateTargetSelector(DSLFactory dsl) => dsl.Units(GetHidingTiles(dsl, dsl.Owner), unique: true);

    /// <summary>Before a move the event tells the tiles to which it leads.</summary>
    public static List<ITriggeredAbility>? CreateHandleTriggerAbilities(DSLFactory dsl, IEntity effect, EventTriggerType triggerType) =>
        triggerType == EventTriggerType.PreUnitMove
            ? [dsl.Triggered(dsl.OwnerIsCaster & dsl.AmountIsZero(GetHidingTiles(dsl, dsl.CasterTile)), dsl.RemoveEffect(dsl.Entity(effect)))]
            : null;
}

/// <summary>The same for the chance to be missed, which whoever adds it says.</summary>
public sealed class CamouflageEvasionEffect : StaticStatModifierEffect
{
    protected override TargetsSelector Targets => CamouflageDmgReductionEffect.CreateTargetSelector(DSL);

    /// <summary>
    /// Shares the static methods of the damage reduction, because the two effects have different
    /// base classes and must end on the same move.
    /// </summary>
    protected override List<ITriggeredAbility>? CreateHandleTriggerAbilitiesInternal(AbilityEntities entities, IEntity effect, EventTriggerType triggerType) =>
        CamouflageDmgReductionEffect.CreateHandleTriggerAbilities(DSL, effect, triggerType);
}

/// <summary>A unit keeps it as long as it moves within the terrain.</summary>
public abstract class CoverEffect(TriggeredAbilityType terrain) : BonusEffect(terrain)
{
    protected override List<ITriggeredAbility>? CreateHandleTriggerAbilitiesInternal(AbilityEntities entities, IEntity effect, EventTriggerType triggerType)
    {
        // The event decides who is moving: the target when a unit is displaced, the actor when it
        // walks. Other events give null, and so no reaction.
        var moving = triggerType switch
        {
            EventTriggerType.UnitDisplaced => entities.Target,
            EventTriggerType.PreUnitMove => entities.Actor,
            _ => null,
        };
        // Only the owner's own movement counts. Going from trench to trench keeps the cover, as a
        // target tile still has the terrain's ability; with none left among the target tiles the
        // effect is removed.
        return moving != null && moving.Equals(entities.Owner)
            ? React(DSL.AmountIsZero(DSL.TilesWithTriggeredAbility(DSL.TargetTiles, terrain)), GetRemoveEffectBehaviour(effect))
            : null;
    }
}

/// <summary>Hits go astray, but in melee.</summary>
public sealed class LightCoverEffect() : CoverEffect(TriggeredAbilityType.LightCover)
{
    /// <summary>
    /// Compares the tiles of owner and target and not the units themselves, so the target has to
    /// stand where the owner is.
    /// </summary>
    protected override EffectBonus? AttackHits =>
        FewerHits(Constant(Const.hitsReduction), DSL.AreEquivalent(DSL.Tiles(DSL.Owner), DSL.Tiles(DSL.Target)) & !DSL.IsMeleeAttack(), by: DSL.Owner);
}

/// <summary>
/// Names only the terrain; the rule for losing it is inherited, and no bonus is set here.
/// </summary>
public sealed class TrenchEffect() : CoverEffect(TriggeredAbilityType.Trench);
