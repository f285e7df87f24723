namespace KalnBattle.AI;

/// <summary>What the computer does without when it leads a person's units, because it would cost that person an objective.</summary>
public sealed class Restraint
{
    private static readonly AbilityConstantType[] _summoned = [AbilityConstantType.unitId, AbilityConstantType.unitToSpawn];
    private static readonly AbilityVariableType[] _restored =
    [
        AbilityVariableType.hpToHeal, AbilityVariableType.hpToHeal_1, AbilityVariableType.hpToHeal_2, AbilityVariableType.hpToHealPct, AbilityVariableType.hpToRepair,
    ];

    public bool NoSummons { get; set; }

    /// <summary>Nor repairs.</summary>
    public bool NoHealing { get; set; }

    /// <summary>An ability's values tell what it does, also where that happens only later or only sometimes.</summary>
    public bool RulesOut(ActiveAbilityType type, IBattleQuery query)
    {
        if (!NoSummons && !NoHealing || StaticBattleRules.ActiveAbility.IsRegularAttack(type)) return false;
        if (StaticBattleRules.ActiveAbility.IsRegularHeal(type) || StaticBattleRules.ActiveAbility.IsRegularRepair(type)) return NoHealing;
        var config = query.GetAbilityConfig(type);
        return NoSummons && _summoned.Any(config.Constants.ContainsKey) || NoHealing && _restored.Any(config.Variables.ContainsKey);
    }
}
