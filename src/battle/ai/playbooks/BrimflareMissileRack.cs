
namespace KalnBattle.AI;

/// <summary>Also strikes all who were hurt by minds this turn.</summary>
public sealed class BrimflareMissileRackPlaybook() : Playbook<BrimflareMissileRackAbility>(ActiveAbilityType.BrimflareMissileRack)
{
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        int marked = 0;
        foreach (var enemy in Query.GetAllEnemiesOf(caster.GetCurrentOwnerEntityId()))
            if (enemy.HasTakenDamageOfDamageProfileThisTurn(DamageProfileType.Psychic)) marked++;
        return ScoreTargets(caster, casterPosition, _ => marked, minUtility: 1);
    }
}
