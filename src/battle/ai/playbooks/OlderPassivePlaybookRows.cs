
namespace KalnBattle.AI;

/// <summary>Registers the playbooks of passive abilities that are not named after their ability.</summary>
public sealed class OlderPassivePlaybookRows : IPlaybookRows
{
    public void AddTo(PlaybookRegistrations registrations)
    {
        registrations.Add(TriggeredAbilityType.BurnedByLightAbility, static () => new BurnedByLightPlaybook());
        registrations.Add(TriggeredAbilityType.Lifeblossom, static () => new LifeBlossomPlaybook());
        registrations.Add(TriggeredAbilityType.RoyalGuard_Summon_Protect, static () => new RoyalGuardProtectPlaybook());
    }
}
