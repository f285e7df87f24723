/*
 * Ties two abilities to the range of the owner's contagion aura. One gives a movement effect for 1
 * turn to friends in range when the owner's turn starts. The other answers a psychic attack by an
 * enemy in range with damage to the attacker.
 */
namespace KalnBattle;

/// <summary>Gives friends of chaos in the owner's contagion aura extra movement at the start of its turn.</summary>
public sealed class CursedPlagueBellMovementAbility : BaseTriggeredAbility
{
    /// <summary>
    /// Living friends with the Chaos trait qualify, unless they are Stationary and could not use
    /// the movement. The flag isDangerZone only affects how the range is determined.
    /// </summary>
    public static TargetsSelector GetTargetsSelector(DSLFactory dsl, bool isDangerZone) => dsl.UnitsWithoutTrait(
        dsl.UnitsWithTrait(
            dsl.SurroundingFriends(
                dsl.Owner, dsl.ContagionsOfOshpelRange(dsl.Owner, UnitSelectionType.Any, isDangerZone), unique: true, UnitSelectionType.OnlyAlive),
            UnitTrait.Chaos, UnitSelectionType.OnlyAlive),
        UnitTrait.Stationary, UnitSelectionType.OnlyAlive);

    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.TurnStart_Other) & DSL.IsOwnersTurn();

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddEffect(EffectType.CursedPlagueBell_ExtraMove, AbilityStateReference, GetTargetsSelector(DSL, isDangerZone: false), turns: 1);
}

/// <summary>Enemy thessiks in the owner's contagion aura damage themselves with their psychic attacks.</summary>
public sealed class CursedPlagueBellAttackAbility : BaseTriggeredAbility
{
    public override bool AllowForDeadOwner => true;

    /// <summary>
    /// Hides the base method, and falls back to Psychic when the configuration names no profile.
    /// </summary>
    public new DamageProfileType GetDamageProfile() => Config.GetAffectedDamageProfile() ?? DamageProfileType.Psychic;

    /// <summary>
    /// A dead owner still reacts if it was the target of the attack; otherwise it must be alive.
    /// Attacks on oneself are excluded, which also stops the damage dealt below from setting this
    /// off again, since there the actor is both attacker and target.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.Attack, ownerNeedsToBeAlive: false) & (DSL.OwnerIsTarget | DSL.OwnerIsAlive()) & !DSL.CasterIsTarget
        & DSL.CurrentAttackDamageProfilesContain(DamageProfileType.Psychic) & DSL.AreEnemies(DSL.Actor, DSL.Owner)
        & DSL.HasTrait(DSL.Actor, UnitTrait.Thessik) & DSL.IsInUnitContagionsOfOshpelAura(DSL.Actor, DSL.Owner)
        & !DSL.TriggeringAbilityIs(TriggeredAbilityType.DeathToTheFalseSovereign);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AttackWithAttackDamage(DSL.Actor, DSL.Actor, Variable(Var.dmg, abilityState), GetDamageProfile(), GetHits(), AbilityType);
}
