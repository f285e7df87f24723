using KalnCore;

namespace KalnBattle.AI;

/// <summary>Waits until the brothers have enough health and room, as their health grows with time. Damage to the caster makes the use more urgent.</summary>
public sealed class HolyBrothersPlaybook() : Playbook<HolyBrothersAbility>(ActiveAbilityType.HolyBrothers)
{
    private static readonly Fix64 _minAvgHealthPercentage = (Fix64)45 / 100, _summonUtilityMultiplicator = Fix64.Half;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        var (remaining, total) = Ability.GetRemainingAndTotalHpForSummons(abilityState);
        var context = new AbilityEntities(caster: caster);
        var health = (Fix64)remaining.Calculate(context) / total.Calculate(context);
        int summons = Math.Min(Ability.MaxAmountOfSummons(), Query.GetAdjacentTiles(casterPosition.MainTile, onlyEmptyOrSteppable: true).Count);
        var missing = Fix64.One - caster.GetComponent<HealthComponent>().RemainingPercentage();
        var utility = (health * summons * _summonUtilityMultiplicator + missing) / 2;
        return ScoreTargets(caster, casterPosition, _ => utility, _minAvgHealthPercentage);
    }
}
