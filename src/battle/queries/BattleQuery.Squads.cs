/*
 * Converts between the health of a squad and its number of living members, by passing the unit's
 * initial health and initial member count to DamageCalculations.
 */
namespace KalnBattle;

// Members of squads
public partial class BattleQuery
{
    /// <summary>
    /// A value for remainingHealth replaces the unit's current health, for example to count the
    /// members left after a predicted hit.
    /// </summary>
    public int GetGroupUnitRemainingMemberCount(IEntity unit, int? remainingHealth = null)
    {
        var health = unit.GetComponent<HealthComponent>();
        return DamageCalculations.GetGroupUnitRemainingMemberCount(health.InitialValue, GetMembers(unit), remainingHealth ?? health.RemainingValue);
    }

    public int GetGroupUnitMaxHealthWithRemainingMembers(IEntity unit, int aliveMembers) =>
        DamageCalculations.GetGroupUnitMaxHealthWithRemainingMembers(unit.GetComponent<HealthComponent>().InitialValue, GetMembers(unit), aliveMembers);

    private static int GetMembers(IEntity unit) => unit.GetComponent<NumberOfMembersComponent>().InitialValue;
}
