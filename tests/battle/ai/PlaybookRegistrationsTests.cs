/*
 * Checks that no concrete playbook class in the assembly is left unregistered: it builds the
 * playbook of each enum value and compares the resulting types with those found by reflection.
 */
using KalnBattle.AI;

namespace KalnBattle.Tests;

public class PlaybookRegistrationsTests
{
    [Fact]
    public void EveryPlaybookServesAnAbility()
    {
        var registrations = PlaybookRegistrations.All;
        // Entered by hand, so the default playbook passes even if no ability value builds it.
        HashSet<Type> serving = [typeof(DefaultActiveAbilityPlaybook)];
        foreach (var type in Enum.GetValues<ActiveAbilityType>()) Add(registrations.Build(type));
        foreach (var type in Enum.GetValues<TriggeredAbilityType>()) Add(registrations.Build(type));
        foreach (var type in Enum.GetValues<UnitSpecificBehaviourType>()) Add(registrations.Build(type));
        Assert.Empty(typeof(IPlaybook).Assembly.GetTypes()
            .Where(type => type is { IsClass: true, IsAbstract: false, IsGenericType: false })
            .Where(type => type.IsAssignableTo(typeof(IPlaybook)) || type.IsAssignableTo(typeof(ITriggeredAbilityPlaybook)))
            .Except(serving));

        void Add(object? playbook)
        {
            // A value without a playbook gives null and adds no type.
            if (playbook != null) serving.Add(playbook.GetType());
        }
    }
}
