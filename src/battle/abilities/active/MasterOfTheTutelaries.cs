/*
 * Spawns one unit on a free tile beside the caster and has it attack at once. The unit's id comes
 * from the config, its strength from the level of this ability.
 */
namespace KalnBattle;

/// <summary>Spawns a guard on a tile next to the caster.</summary>
public sealed class MasterOfTheTutelariesAbility() : AActiveAbility(
    new(false, TargetingRange.AdjacentOnly, RangedBool.False, TargetingRule.TargetIsTile | TargetingRule.TargetTileIsFree), AbilityAttackType.Others)
{
    /// <summary>
    /// True for a count of 0 and false from 1 on, so the ability works once.
    /// </summary>
    public override bool CanStillBeUsed(IEntity caster, int amountOfTimesAlreadyUsed) => amountOfTimesAlreadyUsed == 0;

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var options = SummonOptions(abilityState, DSL.AbilityLevelAmount(DSL.Owner, AbilityType));
        // The attack travels with the spawn options. It names ActiveTarget because Target is the
        // tile here, not the new unit.
        options.Behaviour = DSL.PerformAIAttackFromCurrentPosition(DSL.ActiveTarget);
        Execute(
            AddEffect(EffectType.MasterOfTheTutelaries, DSL.Caster, DSL.One)
            & DSL.Spawn(DSL.Caster, DSL.Target, Config.GetStringConstant(Const.unitId), options),
            entities);
    }
}
