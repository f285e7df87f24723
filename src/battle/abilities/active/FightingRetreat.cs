/*
 * Plays out in two ways, depending on whether enemies stand next to the caster. The targeting
 * check lets the ability through in either case, and ExecuteBehaviour builds one chain of effects
 * whose last link resets or finishes the turn. The effects on enemies simply find no one when
 * there are none, so they need no branch of their own.
 */
namespace KalnBattle;

/// <summary>Weakens adjacent enemies and gives the caster its turn back. Without adjacent enemies it only frees friends from the weakness in close combat, and ends the turn.</summary>
public sealed class FightingRetreatAbility() : AActiveAbility(
    new(true, TargetingRange.AdjacentOnly, RangedBool.False, TargetingRule.TargetMatchesDynamicRule | TargetingRule.AddCasterIfAtLeastOneTarget),
    AbilityAttackType.Others)
{
    private TargetsSelector Enemies => DSL.NonSteppableOrObjectUnits(DSL.AdjacentEnemies(DSL.Owner, unique: true));
    private TargetsSelector Friends => DSL.NonSteppableOrObjectUnits(DSL.AdjacentFriends(DSL.Owner, unique: true));

    public override IAbilityTrigger EndsTurn() => DSL.False;
    /// <summary>
    /// With enemies adjacent the ability doesn't report itself as used, in keeping with the turn
    /// that the caster gets back.
    /// </summary>
    public override bool ActiveAbilityIsUsed(IEntity caster) => !HasAdjacentEnemies(caster);

    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles)
    {
        if (HasAdjacentEnemies(caster)) return TargetingRule.None;
        // Without enemies, one adjacent friend with the weakness is enough. An inactive weakness
        // counts too, because onlyActive is false.
        foreach (var friend in BattleQuery.GetAdjacentFriends(caster, caster.GetCurrentOwnerEntityId()))
            if (friend.HasEffect(State, EffectType.CloseCombatWeakness_ReduceDmg, onlyActive: false))
                return TargetingRule.None;
        return TargetingRule.TargetMatchesDynamicRule;
    }

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var turns = DSL.TurnsUntilEndOfCurrentPlayersNextTurn();
        // Counted before anything is executed: the choice between resetting and finishing the turn
        // is fixed while the chain is built, not when its last link runs.
        bool wasInCombat = Enemies.Count(entities) > 0;
        // The reduction is negated, so a dmgReduction of 3 enters the attack modifier as -3.
        // Friends that already have the suppression are passed over, which avoids adding it a
        // second time.
        Execute(
            DSL.AddStaticStatModifierEffect(
                Enemies, EffectType.FightingRetreatDmgReduction, StatType.Attack, DSL.Negative(Variable(Var.dmgReduction, abilityState)), turns)
            + DSL.AddEffect(EffectType.FightingRetreatHitReduction, AbilityStateReference, DSL.Owner, Enemies, turns)
            + DSL.Foreach(Enemies, enemy => DSL.AddEffect(EffectType.Lumivex, AbilityStateReference, DSL.Caster, enemy, turns))
            + DSL.Foreach(Friends + DSL.Caster, friend => DSL.If(
                !DSL.HasEffect(friend, EffectType.SuppressRangeCloseCombatWeakness),
                DSL.AddEffect(EffectType.SuppressRangeCloseCombatWeakness, AbilityStateReference, DSL.Caster, friend, DSL.One)))
            + (wasInCombat ? DSL.ResetTurn(DSL.Owner, resetMovement: true) : DSL.FinishTurn(DSL.Owner)),
            entities);
    }

    private bool HasAdjacentEnemies(IEntity caster) => BattleQuery.GetAdjacentEnemies(caster, caster.GetCurrentOwnerEntityId()).Count > 0;
}
