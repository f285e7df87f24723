using KalnCore;

namespace KalnBattle.AI;

/// <summary>Draws enemies onto itself as long as it can bear them, above all those with an ability left.</summary>
public sealed class TauntPlaybook() : Playbook<TauntAbility>(ActiveAbilityType.Taunt)
{
    private static readonly Fix64 _maxUtility = (Fix64)4 / 10, _unusedAbilityFactor = (Fix64)12 / 10;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        if (GetEligibleTargetsEntities(caster, casterPosition.MainTile).Count == 0) return new();
        var context = new AbilityEntities(caster: caster, casterTile: casterPosition.MainTile);
        var enemies = Ability.AdjacentEnemiesWithUsedAbility().Count(context)
            + Ability.AdjacentEnemiesWithUnusedAbility().Count(context) * _unusedAbilityFactor;
        // Without enemies the quotient is as large as can be.
        var utility = Fix64.One - caster.GetComponent<HealthComponent>().RemainingPercentage() / enemies;
        return GenerateBucket(casterPosition, caster, utility, Fix64.One - _maxUtility);
    }
}
