using KalnCore;

namespace KalnBattle.AI;

/// <summary>Predicts the attack, and the spirit blades that attack after the caster's death.</summary>
public sealed class ForHonorPlaybook() : ComparablePlaybook<ForHonorAbility>(ActiveAbilityType.ForHonor, UseWhen.Worthwhile)
{
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState)
    {
        var blades = AbilitiesDatabase.GetTriggered(TriggeredAbilityType.SpiritBlades).OfType<SpiritBladesAbility>().First();
        var bladesState = caster.GetAbilityState(TriggeredAbilityType.SpiritBlades) ?? new AbilityState(1);
        return
        [
            .. GenerateAttackPredictions(caster, casterPosition, target, DSL.Target, DSL.Direct(Ability.DamageAmount(abilityState))),
            .. GenerateAttackPredictions(caster, casterPosition, target, blades.RandomAdjacentEnemies(DSL), DSL.Direct(blades.AttackDamage(bladesState))),
        ];
    }

    protected override bool ShouldExecute(IEntity caster, UnitPosition casterPosition, IEntity target, Fix64 attackHealUtility) =>
        base.ShouldExecute(caster, casterPosition, target, attackHealUtility) && !WouldLoseTheBattle(caster);

    /// <summary>Whether the battle would be lost because the caster is its player's last main unit. The spirit that it becomes does not count as one.</summary>
    private bool WouldLoseTheBattle(IEntity caster) =>
        Query.GetVictoryConfig().VictoryConditions.ContainsKey(VictoryConditionType.KillAllEnemyMainUnits)
        && caster.GetOriginalPlayerComponent(State) is { } player
        && !player.UnitIds.Exists(id => id != caster.Id && State.Get(id) is { } other
            && !other.HasTrait(UnitTrait.Summon) && !other.HasTrait(UnitTrait.Object) && !other.IsSteppable());
}
