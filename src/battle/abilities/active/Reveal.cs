
/*
 * Puts a timed mark on an enemy, provided that one of its victims was a Sylvarin friend of the
 * caster.
 */
namespace KalnBattle;

/// <summary>Marks an enemy that killed a friend of the caster's kind.</summary>
public sealed class RevealAbility() : AActiveAbility(
    new(TargetingOptions.DefaultAbilityDamageOptions, TargetingRule.TargetMatchesDynamicRule | TargetingRule.AllowObscuredTarget), AbilityAttackType.Others)
{
    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles)
    {
        // Without a target there is no history to check, so this rule does not object.
        if (target == null) return TargetingRule.None;
        // An inactive mark blocks a new one too, because onlyActive is false.
        if (target.HasEffect(State, EffectType.Revealed, onlyActive: false)) return TargetingRule.TargetMatchesDynamicRule;
        // Both conditions must hold for the same dead unit, and one such unit is enough.
        foreach (var fallen in BattleQuery.GetDeadUnitsKilledBy(target))
            if (fallen.HasFaction(UnitFaction.Sylvarin) && fallen.IsFriend(caster, State))
                return TargetingRule.None;
        return TargetingRule.TargetMatchesDynamicRule;
    }

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) =>
        Execute(AddEffect(EffectType.Revealed, DSL.Target, DSL.TurnsFromRounds(Constant(Const.nrOfRounds))), entities);
}
