
/*
 * Hands the registry a factory for each ability type instead of a finished playbook. Numbered
 * variants of an ability share one playbook class and pass their type to its constructor.
 */
namespace KalnBattle.AI;

/// <summary>Registers the playbooks of summoning abilities that are not named after their ability, or that serve several.</summary>
public sealed class SummonPlaybookRows : IPlaybookRows
{
    public void AddTo(PlaybookRegistrations registrations)
    {
        // Each iteration has its own variable, so each factory captures its own type.
        foreach (var type in new[] { ActiveAbilityType.CallGnawerSwarms, ActiveAbilityType.CallGnawerSwarms2, ActiveAbilityType.CallGnawerSwarms3 })
            registrations.Add(type, () => new CallGnawerSwarmsPlaybook(type));
        foreach (var type in new[] { ActiveAbilityType.SpawnSkitterlings, ActiveAbilityType.SpawnSkitterlings2, ActiveAbilityType.SpawnSkitterlings3 })
            registrations.Add(type, () => new SpawnSkitterlingsPlaybook(type));
        registrations.Add(ActiveAbilityType.Shamblors, () => new SpawnShamblorsPlaybook());
        registrations.Add(ActiveAbilityType.Brem_StoopingFalcon, () => new StoopingFalconPlaybook());
        registrations.Add(ActiveAbilityType.Burrowers_Appear, () => new BurrowersPlaybook_Appear());
    }
}
