/*
 * Checks the target with its own rule and then runs one sequence: the improvement if it is due,
 * and the heal after it. The effect TwistedScience_ExtraHp is both the bonus and the record that a
 * friend has had it.
 */
namespace KalnBattle;

/// <summary>Heals a friend. The first time, the friend also gets more health for the rest of the battle and, if it is of the caster's faction, more damage.</summary>
public sealed class TwistedScience_HealAbility() : AActiveAbility(
    new(
        false, TargetingRange.NormalAttack, RangedBool.IfRangedCaster,
        TargetingRule.TargetMatchesDynamicRule | TargetingRule.TargetIsFriendly | TargetingRule.CasterIsPossibleTarget),
    AbilityAttackType.Others)
{
    public override bool CanStillBeUsed(IEntity caster, int amountOfTimesAlreadyUsed) => true;

    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles)
    {
        if (target == null || target.IsMechanical()) return TargetingRule.TargetIsHealable;
        // The caster skips the enemy check and is judged by the healing rule alone.
        var isSelf = target.Equals(caster);
        if (!isSelf && target.IsEnemy(caster, State)) return TargetingRule.TargetIsFriendly;
        // Another friend that lacks the bonus is valid even at full health. The caster, or a
        // friend that has the bonus, must have something to heal.
        return !isSelf && !target.HasEffect(State, EffectType.TwistedScience_ExtraHp, onlyActive: false)
            || AttackQuery.EntityCanBeHealed(target, HealScope.Unit, removeEffects: true)
            ? TargetingRule.None
            : TargetingRule.TargetIsHealable;
    }

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var extraHealth = DSL.ConfigVar(TriggeredAbilityType.TwistedScience, DSL.Owner, Var.hp);
        // Current health is raised in a step of its own, next to the modifier.
        var improve = DSL.AddDynamicStatModifierEffect(DSL.Target, DSL.Owner, EffectType.TwistedScience_ExtraHp, StatType.Health)
            + DSL.ChangeStat(DSL.Target, new(StatType.Health, StatPart.Current), ChangeStatMode.Add, extraHealth)
            + DSL.If(
                DSL.HasFaction(DSL.Target, UnitFaction.Vessikors),
                DSL.AddDynamicStatModifierEffect(DSL.Target, DSL.Owner, EffectType.TwistedScience_ExtraDmg, StatType.Attack));
        // The improvement comes first, so the heal works on the raised health. The caster gets the
        // heal without the improvement.
        Execute(
            DSL.If(!DSL.HasEffect(DSL.Target, EffectType.TwistedScience_ExtraHp) & !DSL.OwnerIsTarget, improve)
            + DSL.Heal(DSL.Caster, DSL.Target, HealAbility.HealAmount(DSL)),
            entities);
    }
}
