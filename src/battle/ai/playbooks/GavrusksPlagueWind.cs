/*
 * Adds the number of Thessiks selected in the plague's three rings to the evaluation inherited
 * from the base playbook.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Prefers targets with many Thessiks in reach of the plague.</summary>
public sealed class GavrusksPlagueWindPlaybook() : APlagueWindPlaybook<GavrusksPlagueWindAbility>(ActiveAbilityType.GavrusksPlagueWind, UseWhen.Always)
{
    protected override Fix64 CalculateCustomUtility(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState, IReadOnlyList<IEntity> possibleTargets)
    {
        var rings = GetRings();
        // The rings are joined before filtering, so a Thessik in the third counts as much as the
        // target.
        return DSL.UnitsWithTrait(rings.Target + rings.Second + rings.Third, UnitTrait.Thessik)
            .SelectAllUnits(new AbilityEntities(caster: caster, actor: caster, target: target)).Count;
    }
}
