
namespace KalnBattle.AI;

/// <summary>Registers the playbooks of normal attacks that are not named after their ability.</summary>
public sealed class NormalAttackPlaybookRows : IPlaybookRows
{
    public void AddTo(PlaybookRegistrations registrations)
    {
        registrations.Add(ActiveAbilityType.NormalAttack, () => new NormalAttackPlaybook<IActiveAbility>());
        registrations.Add(ActiveAbilityType.AncientFury_NormalAttack, () => new AncientFury_NormalAttackAbilityPlaybook());
        registrations.Add(ActiveAbilityType.OptimizedGait_NormalAttack, () => new OptimizedGait_NormalAttackAbilityPlaybook());
    }
}
