
/*
 * Gives each target the same utility of 1, which equals the minimum, so the score itself expresses
 * no preference between targets.
 */
namespace KalnBattle.AI;

public sealed class MachineTestPlaybook() : Playbook<MachineTestAbility>(ActiveAbilityType.MachineTest)
{
    public override bool CanHandleNullCasterTile => true;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ScoreTargets(caster, casterPosition, static _ => 1, minUtility: 1);
}
