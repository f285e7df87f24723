
namespace KalnBattle.AI;

/// <summary>Prefers turns in which many enemies have taken psychic damage, because the ability hits all of them as well.</summary>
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
