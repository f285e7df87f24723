/*
 * Independent abilities that add something to the owner's attacks. Each trigger chooses the moment
 * and filters by owner, target and kind of attack; the behaviour then adds hits, strikes again, or
 * leaves effects on units or tiles. Follow-up attacks carry AbilityType as their source, and
 * LegacyOfCombat uses that to ignore its own blows. Skullsmasher needs two abilities: one puts an
 * effect on the owner after a kill, the other looks for it on each attack.
 */
namespace KalnBattle;

// What follows an attack of the owner: more hits, more targets, burning ground, marks.

/// <summary>Close to its target, every second hit may bring one more. That is likelier in a crowd.</summary>
public sealed class GetStuckInAbility : BaseTriggeredAbility
{
    public override bool AllowInAtomicMode => true;

    /// <summary>
    /// Hit indexes start at 0, so the odd ones, 1, 3 and 5, are the second, fourth and sixth hit. A
    /// distance of 2 still counts as close, 3 does not.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.AttackHit) & DSL.AmountIsOdd(DSL.CurrentHitIndex()) & DSL.OwnerIsCaster
        & !DSL.AmountIsGreater(DSL.MinDistance(DSL.Caster, DSL.Target), DSL.Two);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var units = DSL.AdjacentUnits(DSL.Target, unique: true);
        // Two Grukks beside the target are enough, whichever side they are on. Otherwise it takes
        // four friends of the owner.
        var isCrowd = DSL.AmountIsEqualOrGreater(DSL.UnitsFromFaction(units, UnitFaction.Grukks), DSL.Two)
            | DSL.AmountIsEqualOrGreater(DSL.Friends(DSL.Owner, units), DSL.Direct(4));
        // A crowd replaces the normal chance with chance_2; the two are not added together.
        return DSL.Maybe(
            DSL.AddBonusHitsToCurrentHitGroup(DSL.Owner, DSL.One), DSL.ConditionalAmount(isCrowd, Constant(Const.chance_2), Constant(Const.chance)));
    }
}

/// <summary>Shots go on to the unit behind the target, and set the ground on fire.</summary>
public sealed class IgnivaneAbility : BaseTriggeredAbility
{
    public override bool AllowInAtomicMode => true;

    /// <summary>
    /// Behind is meant as seen from the caster's tile, so the result depends on where the owner
    /// shoots from.
    /// </summary>
    private TargetsSelector TileBehindTarget => DSL.TileBehindFilled(DSL.CasterTile, DSL.Target);

    /// <summary>
    /// Empty when nobody stands there. Sides are not checked, so a friend of the owner is selected
    /// as well.
    /// </summary>
    public TargetsSelector GetUnitBehindTarget() => DSL.Units(TileBehindTarget, unique: true);

    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.AttackInAtomicGroup) & DSL.OwnerIsActor & DSL.IsRangedAttack();

    /// <summary>
    /// The fire does not depend on a unit being behind the target. Both the tile behind and the
    /// target's own tiles burn, as far as they are walkable.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AttackWithAttackDamage(DSL.Caster, GetUnitBehindTarget(), MinMaxDamage(abilityState), GetDamageProfile(), GetHits(), AbilityType)
        + DSL.AddEffect(EffectType.Fire, AbilityStateReference, DSL.Walkable(TileBehindTarget + DSL.Tiles(DSL.Target)));
}

/// <summary>Once a turn, the owner strikes again after an attack: a big target beside it if there is one, else everybody there.</summary>
public sealed class LegacyOfCombatAbility : BaseTriggeredAbility
{
    /// <summary>
    /// The count is 1 only for the first attack of the turn, so later attacks bring nothing.
    /// Excluding this ability keeps its own blows from setting it off again.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.UnitAbility) & DSL.OwnerIsActor & !DSL.CurrentAbilityIs(TriggeredAbilityType.LegacyOfCombat)
        & DSL.AmountIsEqual(DSL.TimesAttackMadeThisTurn(DSL.Owner), DSL.One);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var enemies = DSL.AdjacentEnemies(DSL.Owner, unique: true);
        var profile = DSL.Direct(GetDamageProfileOrDefault2(DamageProfileType.None));
        var hits = Constant(Const.nrOfHits_2);
        // Picks the big target with the highest place in the damage prediction. The prediction
        // gets the same damage, hits and profile as the blow below, so change them together.
        var best = DSL.First(
            DSL.SortTargetsByDamagePredictionSelector(
                DSL.Owner, DSL.Randomize(DSL.UnitsWithTrait(enemies, UnitTrait.BigTarget)), DSL.Direct((AbilityOrEffect)AbilityType),
                MinMaxDamage2(abilityState), hits, profile),
            1);
        // An empty selection counts as false: without a big target beside the owner, all adjacent
        // enemies are hit. The single blow uses the second set of values, the sweep the first.
        return DSL.If(
            best, DSL.AttackWithAttackDamage(DSL.Owner, best, MinMaxDamage2(abilityState), profile, hits, AbilityType),
            DSL.AttackWithAttackDamage(
                DSL.Owner, enemies, MinMaxDamage(abilityState), GetDamageProfileOrDefault(DamageProfileType.None), GetHits(), AbilityType));
    }
}

/// <summary>More strikes after the owner's attack. Those that are left when the target dies hit another enemy.</summary>
public sealed class LightImUpAbility : BaseTriggeredAbility
{
    /// <summary>
    /// The owner may die during its attack, for example from a counterattack, and still strikes.
    /// The trigger has to allow a dead owner as well.
    /// </summary>
    public override bool AllowForDeadOwner => true;

    public IAmountFormula GetDamage(AbilityState abilityState) => MinMaxDamage(abilityState);
    public IAmountFormula GetAverageDamage(AbilityState abilityState) => MinMaxDamageAverage(abilityState);

    /// <summary>
    /// Damageable enemies in range that the owner has a clear line to, without the first target. If
    /// there are none, the hits that are left have nobody to go to.
    /// </summary>
    public TargetsSelector GetPossibleSecondaryTargets() =>
        DSL.Unobscured(DSL.Owner, DSL.Damageable(DSL.SurroundingEnemies(DSL.Caster, DSL.CasterTile, Constant(Const.range), unique: true))) - DSL.Target;

    public TargetsSelector GetSecondaryTarget() => DSL.PickRandomly(GetPossibleSecondaryTargets(), 1);

    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.NormalAttack, ownerNeedsToBeAlive: false) & DSL.OwnerIsActor;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        // Cached so that both strikes work with the same damage.
        var damage = DSL.Cache(GetDamage(abilityState));
        // Inside the second attack the target is another one.
        var first = DSL.Cache(DSL.Target, matchAbilityEntities: false);
        // The pick is random and leaves out the current target, so it is held fixed before the
        // attacks change what the target is.
        var second = DSL.Cache(GetSecondaryTarget(), matchAbilityEntities: false);
        // With 5 hits and a target that dies from the third, the remaining 2 go to the second
        // target. If the first target survives, the second strike does not happen.
        return Strike(first, DSL.AttackHitsWithModifiers(DSL.Caster, DSL.Target, Constant(Const.nrOfHits)))
            & DSL.If(DSL.IsDead(first), Strike(second, DSL.NumLeftOverHits(first, AbilityType)));

        // The hit count passed in already includes the modifiers, or is what was left of such a
        // count. Without PreventHitModifiers they would be applied twice.
        AbilityBehaviour Strike(TargetsSelector target, IAmountFormula hits) => DSL.Attack(
            DSL.Caster, target,
            DSL.AttackDamage(DSL.Owner, DSL.Target, damage, DSL.Direct(GetDamageProfile()), hits, AbilityType, new() { PreventHitModifiers = true }),
            new() { SourceAbility = AbilityType });
    }
}

/// <summary>The ground under its targets freezes.</summary>
public sealed class LordOfTempests_AddIceAbility : BaseTriggeredAbility
{
    /// <summary>
    /// The ground freezes even if the owner did not survive its attack, which the trigger allows
    /// for too.
    /// </summary>
    public override bool AllowForDeadOwner => true;

    protected override IAbilityTrigger CreateTrigger() => DSL.OnNormalAttackOrSmite(ownerNeedsToBeAlive: false) & DSL.OwnerIsCaster;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddEffect(EffectType.Ice, AbilityStateReference, DSL.Owner, DSL.Tiles(DSL.Target));
}

/// <summary>Marks the enemy it attacked last, and nobody else.</summary>
public sealed class MasterAnnihilatorAbility : BaseTriggeredAbility
{
    /// <summary>
    /// An attack on somebody who is not an enemy leaves the earlier mark where it is.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.NormalAttack) & DSL.OwnerIsCaster & DSL.AreEnemies(DSL.Target, DSL.Caster);

    /// <summary>
    /// The old mark has to go first, since the removal would otherwise take the new one with it.
    /// Only marks that come from this owner are removed; those of other units stay.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.RemoveEffect(DSL.EffectsFromUnitSource(DSL.Owner, EffectType.MasterAnnihilator_extraHit))
        + DSL.AddEffect(EffectType.MasterAnnihilator_extraHit, AbilityStateReference, DSL.Caster, DSL.Target);
}

/// <summary>Attacks on the mind bind the target to the owner.</summary>
public sealed class NeuroparasiteAbility : BaseTriggeredAbility
{
    /// <summary>
    /// A target that is already bound is left alone, and so are targets that are not units. The
    /// last condition leaves out an owner that attacks itself.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.Attack) & DSL.OwnerIsCaster & !DSL.HasEffect(DSL.Target, EffectType.Neuroparasite) & DSL.IsUnit(DSL.Target)
        & DSL.CurrentAttackDamageProfilesContain(DamageProfileType.Psychic) & !(DSL.OwnerIsActor & DSL.OwnerIsTarget);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddBondEffect(EffectType.Neuroparasite, AbilityStateReference, DSL.Owner, DSL.Target, DSL.Owner);
}

/// <summary>A melee attack is followed by a blow against the target or an enemy beside both.</summary>
public sealed class PrehensilePincerTailAbility : BaseTriggeredAbility
{
    /// <summary>
    /// The intersection keeps units that are beside the target and also enemies beside the owner.
    /// The target itself is added, so there is a candidate even without neighbours: two such
    /// enemies make three candidates.
    /// </summary>
    public TargetsSelector GetTargets() =>
        (DSL.AdjacentUnits(DSL.Target, unique: true) & DSL.AdjacentEnemies(DSL.Caster, DSL.CasterTiles, unique: true)) + DSL.Target;

    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.NormalAttack) & DSL.IsMeleeAttack() & DSL.OwnerIsCaster;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.AttackWithAttackDamage(
        DSL.Owner, DSL.PickRandomly(GetTargets(), 1, includeTaunt: true), MinMaxDamage(abilityState), GetDamageProfile(), GetHits(), AbilityType);
}

/// <summary>Shots set the ground on fire.</summary>
public sealed class PsychicStalk_ApplyFireTileAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.OnNormalAttackOrSmite() & DSL.OwnerIsCaster & DSL.IsRangedAttack();

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddEffect(EffectType.Fire, AbilityStateReference, DSL.TargetTiles);
}

/// <summary>Who attacks without moving may attack once more.</summary>
public sealed class RapidFireAbility : BaseTriggeredAbility
{
    /// <summary>
    /// Waits until the attack is completely over, because the turn is reset next. Having moved
    /// rules the ability out, and so does the blocking effect from an earlier use.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.UnitPostAbility) & DSL.IsNormalAttack() & DSL.OwnerIsActor & DSL.DoesNotHaveFlag(DSL.Caster, UnitFlag.Moved)
        & !DSL.HasEffect(DSL.Caster, EffectType.RapidFire_BlockAbilities);

    /// <summary>
    /// The owner gets its action back but not its movement. The effect and the Moved flag each make
    /// the trigger fail, so the extra attack does not grant another one.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.ResetTurn(DSL.Owner, resetMovement: false)
        & DSL.AddEffect(EffectType.RapidFire_BlockAbilities, AbilityStateReference, DSL.Owner, turns: 1)
        & DSL.AddFlag(DSL.Caster, UnitFlag.Moved);
}

/// <summary>Splinters hit some of the tiles around the target, and pin down who is there.</summary>
public sealed class ShrapnelAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.NormalAttack) & DSL.OwnerIsCaster & DSL.IsRangedAttack();

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        // The tiles are picked at random and used twice. Without the cache, the splinters could
        // hit some tiles and the pinning effect others. Empty tiles can be picked too, so fewer
        // units than nrOfProjectiles may be hit.
        var tiles = DSL.Cache(
            DSL.PickRandomly(DSL.AdjacentTiles(DSL.Target), Constant(Const.nrOfProjectiles), includeTaunt: true), matchAbilityEntities: false);
        return DSL.AttackWithAttackDamage(DSL.Owner, tiles, MinMaxDamage(abilityState), DamageProfileType.Blast, GetHits(), AbilityType)
            & DSL.AddEffect(EffectType.Pinned, AbilityStateReference, DSL.Units(tiles, unique: true));
    }
}

/// <summary>Lights up whom it shoots at.</summary>
public sealed class StructuralAnalyserAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.AttackDamageAttack) & DSL.IsRangedAttack() & DSL.OwnerIsCaster;

    /// <summary>
    /// Lasts one turn longer than a round, to make up for the turn in which it is added.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.AddEffect(
        EffectType.Lumivex, AbilityStateReference, DSL.Caster, DSL.Target, DSL.Sum(DSL.TurnsFromRounds(1), DSL.One));
}

/// <summary>After a kill, its attacks stun.</summary>
public sealed class Skullsmasher_ActivateStunAbility : BaseTriggeredAbility
{
    /// <summary>
    /// Destroyed objects and steppable units do not count as kills, but overkill does.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.OnDeath(triggerOnOverkill: true, triggerOnSteppable: false) & !DSL.HasTrait(DSL.Target, UnitTrait.Object) & DSL.OwnerIsActor;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        AddToOwner(EffectType.Skullsmasher_StunEffect);
}

public sealed class Skullsmasher_TriggerStunAbility : BaseTriggeredAbility
{
    /// <summary>
    /// Nothing here uses up the effect, so each attack stuns for as long as the owner has it.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.Attack) & DSL.OwnerIsActor & DSL.HasEffect(DSL.Owner, EffectType.Skullsmasher_StunEffect);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddEffect(EffectType.Stunned, AbilityStateReference, DSL.Owner, DSL.Target);
}

/// <summary>Attacks once more: the same target, or the best one near when it is dead.</summary>
public sealed class VisionsOfHeresy_AttackAbility : BaseTriggeredAbility
{
    /// <summary>
    /// This and the next two values feed both the target prediction and the real attack, so that
    /// the choice rests on the same numbers as the blow.
    /// </summary>
    public IAmountFormula GetAttackDamage(AbilityState abilityState) => MinMaxDamage(abilityState);
    public DamageProfileType GetAttackDamageProfile() => GetDamageProfileOrDefault(DamageProfileType.Hurlex);
    public IAmountFormula GetAttackHits() => Constant(Const.nrOfHits);

    public TargetsSelector SelectTarget(AbilityState abilityState)
    {
        // Valid targets of a normal attack within range of the owner, sorted by the damage that
        // this strike is predicted to do.
        var others = DSL.SortTargetsByDamagePredictionSelector(
            DSL.Owner, DSL.ValidNormalAttackTargets(DSL.Owner, DSL.Owner, Constant(Const.range)), DSL.Direct((AbilityOrEffect)AbilityType),
            GetAttackDamage(abilityState), GetAttackHits(), DSL.Direct(GetAttackDamageProfile()));
        // A living target is kept even if another would take more damage. If it is dead and nobody
        // else is in range, the selection is empty.
        return DSL.If(DSL.IsAlive(DSL.Target), DSL.Target, DSL.First(others, 1));
    }

    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.NormalAttack) & DSL.OwnerIsActor;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.AttackWithAttackDamage(
        DSL.Owner, SelectTarget(abilityState), GetAttackDamage(abilityState), GetAttackDamageProfile(), GetAttackHits(), AbilityType);
}
