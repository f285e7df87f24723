namespace KalnBattle.AI;

/// <summary>Forbids the computer to use some abilities when it leads a human player's units, because their use would fail one of that player's objectives.</summary>
public sealed class Restraint
{
    private static readonly AbilityConstantType[] _summoned = [AbilityConstantType.unitId, AbilityConstantType.unitToSpawn];
    private static readonly AbilityVariableType[] _restored =
    [
        AbilityVariableType.hpToHeal, AbilityVariableType.hpToHeal_1, AbilityVariableType.hpToHeal_2, AbilityVariableType.hpToHealPct, AbilityVariableType.hpToRepair,
    ];

    public bool NoSummons { get; set; }

    /// <summary>Whether healing and repairing are forbidden.</summary>
    public bool NoHealing { get; set; }

    /// <summary>Whether the ability is forbidden. Its configured values show what it does, even if that happens later or only sometimes.</summary>
    public bool RulesOut(ActiveAbilityType type, IBattleQuery query)
    {
        if (!NoSummons && !NoHealing || StaticBattleRules.ActiveAbility.IsRegularAttack(type)) return false;
        if (StaticBattleRules.ActiveAbility.IsRegularHeal(type) || StaticBattleRules.ActiveAbility.IsRegularRepair(type)) return NoHealing;
        var config = query.GetAbilityConfig(type);
        return NoSummons && _summoned.Any(config.Constants.ContainsKey) || NoHealing && _restored.Any(config.Variables.ContainsKey);
    }
}
