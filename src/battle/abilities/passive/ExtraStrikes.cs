/*
 * Defines passive abilities that react to battle events with additional strikes, or with effects
 * that accompany an attack or a move. CreateTrigger combines an event with conditions on owner,
 * actor and target, and CreateBehaviour describes what then happens, using numbers from the
 * ability's configuration. Several classes share one target selector between both methods, so that
 * the trigger fires only if the behaviour has somebody to act on. HeavyCoilPistolAbility declares
 * no trigger, as it is fired by its owner's regular attack.
 */
namespace KalnBattle;

// Strikes that units add to their attacks, or deal by themselves to whoever is near.

/// <summary>After an attack, the owner may strike again: the target, or somebody beside it whom it could attack, even a friend, but nobody of Chaos.</summary>
public sealed class DeathToTheFalseSovereignAbility : BaseTriggeredAbility
{
    public override AttackRangeType GetAttackRangeType() => AttackRangeType.Normal;

    /// <summary>
    /// The trait filter comes last and covers the initial target too. If that one belongs to Chaos,
    /// only its neighbours remain, and the result may be empty.
    /// </summary>
    public ITargetsSelector GetValidTargets(TargetsSelector initialTarget)
    {
        // Ignoring the TargetIsEnemy rule is what lets friends in; the other rules for a normal
        // attack from the caster's tile still apply.
        var others = DSL.AdjacentUnits(initialTarget, unique: true)
            & DSL.ValidNormalAttackTargets(DSL.Caster, DSL.CasterTile, ignoreRule: TargetingRule.TargetIsEnemy);
        return DSL.UnitsWithoutTraits(initialTarget + others, [UnitTrait.Chaos, UnitTrait.Object]);
    }

    /// <summary>
    /// Two hits while the owner is under the effect, otherwise one. Both branches of the behaviour
    /// use this amount.
    /// </summary>
    public IAmountFormula GetAttackHits() =>
        DSL.ConditionalAmount(DSL.IsEffectTarget(DSL.Owner, EffectType.FirstAmongTraitors_ExtraHit), DSL.Two, DSL.One);

    /// <summary>
    /// The additional strike may itself be an attack by the owner, so the last condition keeps the
    /// ability from triggering itself over and over. Attacks of the owner on itself are left out as
    /// well.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.AttackDamageAttack) & DSL.OwnerIsCaster & !DSL.OwnerIsTarget & !DSL.TriggeringAbilityIs(AbilityType);

    /// <summary>
    /// One unit is picked from the valid ones, with regard to taunt, and Const.chance decides
    /// whether it is struck.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.Maybe(
        unit =>
        {
            var damage = DSL.NormalAttackDamage(DSL.Owner);
            // Looked up for the picked unit, which need not be the one that was attacked first.
            var profile = DSL.NormalAttackDamageProfile(DSL.Owner, unit);
            // A second blow on the same target is dealt as plain damage marked as an outside
            // attack, whereas somebody else receives an attack of its own.
            return DSL.If(
                DSL.AreEqual(unit, DSL.Target),
                DSL.AttackDamage(DSL.Owner, unit, damage, profile, GetAttackHits(), AbilityType, new() { IsOutsideAttack = true }),
                DSL.AttackWithAttackDamage(DSL.Owner, unit, damage, profile, GetAttackHits(), AbilityType));
        },
        DSL.PickRandomly(GetValidTargets(DSL.Target), 1, includeTaunt: true), Constant(Const.chance));
}

/// <summary>Strikes an enemy beside it when its turn starts.</summary>
public abstract class StrikeAtTurnStart : BaseTriggeredAbility
{
    /// <summary>
    /// Used by the trigger to see whether there is anybody to strike and by the behaviour to pick
    /// one. Change it here, so that both keep to the same rule.
    /// </summary>
    private TargetsSelector PossibleTargets => DSL.Damageable(DSL.AdjacentEnemies(DSL.Owner, unique: true));

    /// <summary>
    /// Without a damageable enemy beside the owner the ability does not fire at all.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.TurnStart_Actions) & DSL.IsOwnersTurn() & DSL.AmountIsGreaterThanZero(PossibleTargets);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.AttackWithAttackDamage(
        DSL.Caster, DSL.PickRandomly(PossibleTargets, 1), MinMaxDamage(abilityState), GetDamageProfile(), GetHits(), AbilityType);
}

/// <summary>
/// Takes trigger and strike unchanged from the base class, as MartialApotheosisAbility does; a
/// change there affects both.
/// </summary>
public sealed class DestroyerHiveAbility : StrikeAtTurnStart;

public sealed class MartialApotheosisAbility : StrikeAtTurnStart;

/// <summary>Hurts all enemies beside it when its turn starts.</summary>
public sealed class LethalMiasmaAbility : BaseTriggeredAbility
{
    /// <summary>
    /// Does not ask for a target, so it fires in each of the owner's turns, even with no enemy
    /// near.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.TurnStart_Actions) & DSL.IsOwnersTurn();

    /// <summary>
    /// Unlike StrikeAtTurnStart, this deals ability damage instead of attack damage, and to all
    /// adjacent enemies instead of a random one.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.AttackWithAbilityDamage(
        DSL.Owner, DSL.AdjacentEnemies(DSL.Caster, unique: true), MinMaxDamage(abilityState), GetDamageProfile(), GetHits(), AbilityType);
}

/// <summary>Strikes an enemy beside the place where it stops.</summary>
public sealed class LivingLightningAbility : BaseTriggeredAbility
{
    private TargetsSelector PossibleTargets => DSL.Damageable(DSL.AdjacentEnemies(DSL.Owner, unique: true));

    /// <summary>
    /// Evaluated on arrival, so the neighbours are those of the tile where the owner stops, not of
    /// those it passed.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.ArrivedAtFinalTile) & DSL.OwnerIsActor & DSL.AmountIsGreaterThanZero(PossibleTargets);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.AttackWithAbilityDamage(
        DSL.Caster, DSL.PickRandomly(PossibleTargets, 1), MinMaxDamage(abilityState), DSL.DamageProfileFromConfig(Config), Constant(Const.nrOfHits),
        AbilityType);
}

/// <summary>Shows that it is on its way to an enemy.</summary>
public sealed class LivingLightningMoveEffectAbility : BaseTriggeredAbility
{
    /// <summary>
    /// The owner has not moved yet, so enemies are sought around the tiles it is heading for and
    /// not around the owner.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.PreUnitMove) & DSL.OwnerIsActor
        & DSL.AmountIsGreaterThanZero(DSL.Enemies(DSL.Owner, DSL.Units(DSL.AdjacentTiles(DSL.TargetTiles), unique: true)));

    /// <summary>
    /// Only adds the effect; the strike on arrival belongs to LivingLightningAbility.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        AddToOwner(EffectType.LivingLightning_MoveEffect);
}

/// <summary>Shots hit everybody around the target as well, and may set the ground there on fire.</summary>
public sealed class FireOfAbsolutionAbility : BaseTriggeredAbility
{
    /// <summary>
    /// The trigger listens to attacks inside an atomic group, so the ability must be allowed to run
    /// there.
    /// </summary>
    public override bool AllowInAtomicMode => true;
    public override AttackRangeType GetAttackRangeType() => AttackRangeType.Ranged;

    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.AttackInAtomicGroup) & DSL.OwnerIsActor & DSL.IsRangedAttack();

    /// <summary>
    /// Friends are hit too, since adjacent units of both sides are taken. The caster is subtracted
    /// because it may stand beside its target, and the target because the shot itself has already
    /// been aimed at it.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.Inform(TagKey.Target_Id, DSL.Target)
        & DSL.AttackWithAttackDamage(
            DSL.Caster, DSL.AdjacentUnits(DSL.Target, unique: false) - DSL.Caster - DSL.Target, Variable(Var.dmg, abilityState), GetDamageProfile(),
            GetHits(), AbilityType)
        & DSL.Maybe(tile => DSL.AddEffect(EffectType.Fire, AbilityStateReference, tile), DSL.AdjacentTiles(DSL.Target), Constant(Const.chance));
}

/// <summary>Some shots are stronger.</summary>
public sealed class CarnOxideGunsAbility : BaseTriggeredAbility
{
    /// <summary>
    /// The chance is part of the trigger, so a failed roll means that nothing happens. The event
    /// precedes the shot, which lets the effect be in place when the damage is dealt.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.PreUnitAbility) & DSL.IsRangedAttack() & DSL.OwnerIsCaster & DSL.Maybe(Constant(Const.chance));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        AddToOwner(EffectType.CarnOxideGuns_ExtraDmg) + DSL.Inform(TagKey.Target_Id, DSL.Target);
}

/// <summary>Strikes each enemy once that is about to leave its side.</summary>
public sealed class HatefulAssault_ExtraAttackAbility : BaseTriggeredAbility
{
    /// <summary>
    /// Checked before the move, while the enemy is still adjacent. A step to another tile beside
    /// the owner counts as well, but a move that ends on the tiles where it began does not. The
    /// effect marks enemies that were struck before.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.PreUnitMove) & DSL.AreEnemies(DSL.Actor, DSL.Owner) & DSL.IsAdjacent(DSL.Actor, DSL.Owner)
        & !DSL.HasEffect(DSL.Actor, EffectType.HatefulAssault_AlreadyAttacked) & !DSL.AreEqual(DSL.Tiles(DSL.Actor), DSL.TargetTiles);

    /// <summary>
    /// The mark added after the strike is the one the trigger looks for. Without it the same enemy
    /// would be struck again at its next move.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AttackWithAttackDamage(DSL.Owner, DSL.Target, MinMaxDamage(abilityState), DamageProfileType.Power, GetHits(), AbilityType)
        & DSL.AddEffect(EffectType.HatefulAssault_AlreadyAttacked, AbilityStateReference, DSL.Target);
}

/// <summary>Another blow in melee. The regular attack of its owner fires it.</summary>
public sealed class HeavyCoilPistolAbility : FiredPart
{
    public override AttackRangeType GetAttackRangeType() => AttackRangeType.Normal;

    /// <summary>
    /// There is no alternative branch, so a ranged attack passes without a further blow. The weapon
    /// is announced as melee before the damage is dealt.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.If(
        DSL.IsMeleeAttack(),
        DSL.InformWeapon(GetDamageProfile(), isMelee: true)
        & DSL.AttackDamage(
            DSL.Owner, DSL.Target, Variable(Var.dmg, abilityState), DSL.Direct(GetDamageProfile()), Constant(Const.nrOfHits), AbilityType,
            new() { IsOutsideAttack = true }));
}

/// <summary>Attacks in melee hit all enemies that are beside both.</summary>
public sealed class MassiveReapingTalonsAbility : BaseTriggeredAbility
{
    /// <summary>
    /// An intersection: an enemy that touches only the caster or only the target is not hit.
    /// </summary>
    public ITargetsSelector GetTargets() =>
        DSL.AdjacentEnemies(DSL.Caster, DSL.CasterTiles, unique: true) & DSL.AdjacentEnemies(DSL.Caster, DSL.Target, unique: true);

    /// <summary>
    /// Hides the inherited method with a public one that returns the same value.
    /// </summary>
    public new DamageProfileType? GetDamageProfile() => base.GetDamageProfile();
    /// <summary>
    /// For callers that need a single figure; the strike itself uses the range between minimum and
    /// maximum.
    /// </summary>
    public IAmountFormula GetAverageDamage(AbilityState abilityState) => MinMaxDamageAverage(abilityState);

    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.NormalAttack) & DSL.OwnerIsCaster & DSL.IsMeleeAttack();

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AttackWithAttackDamage(DSL.Caster, GetTargets(), MinMaxDamage(abilityState), GetDamageProfile(), GetHits(), AbilityType);
}

/// <summary>Attacks on a mind from afar reach another one beside it.</summary>
public sealed class ThessikExtraAttackAbility : BaseTriggeredAbility
{
    public override AttackRangeType GetAttackRangeType() => AttackRangeType.Ranged;

    /// <summary>
    /// The caster only determines who is an enemy. The neighbours are those of the target, which
    /// may be far from the caster.
    /// </summary>
    public TargetsSelector PossibleTargets() => DSL.Damageable(DSL.AdjacentEnemies(DSL.Caster, DSL.Target, unique: true));

    /// <summary>
    /// A share of the owner's attack stat, not of the damage just dealt: attack 40 with 50 percent
    /// gives 20.
    /// </summary>
    public IAmountFormula GetAttackDamage() =>
        DSL.PercentageOf(DSL.StatAmount(DSL.Owner, StatType.Attack, selectionType: UnitSelectionType.Any), Constant(Const.extraDmgPct));

    /// <summary>
    /// Requires a ranged psychic attack, and the suppression effect on the caster switches the
    /// ability off. Whether there is another enemy is not asked here, so the pick may find nobody.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.NormalAttack) & DSL.OwnerIsActor & DSL.IsRangedAttack() & DSL.DamageProfileIs(DamageProfileType.Psychic)
        & !DSL.IsEffectTarget(DSL.Caster, EffectType.HuntersBeyondDeathThessikSuppression);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.AttackWithAttackDamage(
        DSL.Caster, DSL.PickRandomly(PossibleTargets(), 1, includeTaunt: true), GetAttackDamage(), DamageProfileType.Psychic, DSL.One, AbilityType);
}

/// <summary>Those whom the owner has called join its attacks when they are beside it, and are stronger for it.</summary>
public sealed class ShockAssaultAbility : BaseTriggeredAbility
{
    /// <summary>
    /// Children of the owner that stand beside it, except those under the possession effect.
    /// ActiveTarget is the child being tested by the filter.
    /// </summary>
    private TargetsSelector GetAffectedUnits() => DSL.Filter(
        DSL.EntitiesWithoutEffects(DSL.Children(DSL.Owner), [EffectType.AttemptedPossession_Possessed]), DSL.IsAdjacent(DSL.Owner, DSL.ActiveTarget));

    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.AttackDamageAttack) & DSL.OwnerIsCaster & DSL.AmountIsGreaterThanZero(GetAffectedUnits());

    /// <summary>
    /// The buff comes first, so that the attacks that follow already count it. Each living
    /// companion then acts through the AI with its normal attack and is steered to the owner's
    /// target. The preference is null if that target has died meanwhile or is not adjacent to the
    /// companion.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddStaticStatModifierEffect(
            GetAffectedUnits(), EffectType.ShockAssault_Buff, StatType.Attack, Variable(Var.extraDmg, abilityState), isHidden: true)
        & DSL.PerformAIAbility(
            DSL.Units(GetAffectedUnits(), unique: true, UnitSelectionType.OnlyAlive), UnitExtensions.GetNormalAttackType, allowOnlyMove: false, DSL.Zero,
            DSL.Target, RatherTheSameTarget);

    /// <summary>Who cannot reach it chooses freely.</summary>
    private UtilityDefinition? RatherTheSameTarget((IEntity Unit, IEntity Target) pair) =>
        pair.Target.IsAlive(State) && Query.AreEntitiesAdjacent(pair.Unit, pair.Target)
            ? new(new OnlyCertainTargetUtility(pair.Target, takeDirectly: false))
            : null;
}

/// <summary>
/// Pins whoever the owner hits with a normal ranged attack, and adds no damage of its own.
/// </summary>
public sealed class SuppressiveFireAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.NormalAttack) & DSL.IsRangedAttack() & DSL.OwnerIsActor;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddEffect(EffectType.Pinned, AbilityStateReference, DSL.Owner, DSL.Target);
}
