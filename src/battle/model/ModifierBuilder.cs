/*
 * Works out what an ability's configuration looks like under a game mode's modifiers.
 * TryApplyModifierToAbility copies the configuration and lets each modifier with the ability's id
 * rewrite variables or constants in that copy, while the starting numbers are read from the
 * original. Sub ids narrow a modifier to named variables or constants. Unknown sub ids and
 * percentages on constants are logged, not thrown.
 */
using System.Globalization;
using KalnCore;

namespace KalnBattle;

/// <summary>Applies the unit modifiers of a game mode to the configurations of abilities.</summary>
public class ModifierBuilder(IKalnLogger logger, List<UnitModifier>? unitModifiers)
{
    private readonly IKalnLogger _logger = logger;
    private readonly List<UnitModifier>? _unitModifiers = unitModifiers;

    /// <summary>The configuration itself when no modifier concerns it, otherwise a changed copy.</summary>
    public AbilityConfiguration TryApplyModifierToAbility(string abilityId, AbilityConfiguration configuration)
    {
        if (_unitModifiers?.Exists(modifier => ChangesAbility(modifier) && modifier.Id == abilityId) != true) return configuration;

        AbilityConfiguration result = new(configuration);
        foreach (UnitModifier modifier in _unitModifiers)
        {
            if (modifier.Id != abilityId) continue;
            // Comes before the type check, so unknown sub ids are logged even for a modifier that
            // is then skipped.
            List<string>? subIds = GetSubIds(modifier);
            if (!ChangesAbility(modifier)) continue;
            if (modifier.ModificationType == UnitModificationType.AbilityVariable) ChangeVariables(modifier, subIds, configuration, result);
            else if (modifier.IsPercentage) _logger.LogError("Constant Modifier does not support pct");
            else if (subIds != null) ChangeConstants(modifier, subIds, configuration, result);
        }
        return result;
    }

    private static bool ChangesAbility(UnitModifier modifier) =>
        modifier.ModificationType is UnitModificationType.AbilityVariable or UnitModificationType.AbilityConstant;

    /// <summary>Changes the variables of the original, not of the result: of several modifiers for one ability only the last one counts.</summary>
    private static void ChangeVariables(UnitModifier modifier, List<string>? subIds, AbilityConfiguration original, AbilityConfiguration result)
    {
        result.Variables = [];
        foreach (var (variable, levels) in original.Variables)
        {
            bool changes = subIds == null || subIds.Contains(variable.ToString());
            // An unchanged variable shares its list of levels with the original, so the lists must
            // not be edited in place.
            result.Variables.Add(variable, changes ? levels.ConvertAll(level => Change(modifier, level)) : levels);
        }
    }

    private static string Change(UnitModifier modifier, string level)
    {
        int value = int.Parse(level, NumberStyles.Integer, CultureInfo.InvariantCulture);
        // A positive percentage lowers the value, a positive plain amount raises it. 25 percent of
        // level 10 is 2.5, rounded up to 3, so 7 remains. Rounding to hundredths first keeps a
        // tiny fixed-point residue from lifting a whole number to the next one.
        value = modifier.IsPercentage
            ? value - (int)Fix64.Ceiling(Fix64.RoundToHundredths((Fix64)modifier.Amount / 100 * value))
            : value + modifier.Amount;
        return value.ToString(CultureInfo.InvariantCulture);
    }

    private static void ChangeConstants(UnitModifier modifier, List<string> subIds, AbilityConfiguration original, AbilityConfiguration result)
    {
        foreach (string subId in subIds)
        {
            // Stops at 0: a constant of 2 with an amount of -5 becomes 0.
            if (Enum.TryParse(subId, true, out AbilityConstantType constant))
                result.Add(constant, Math.Max(original.GetNumberConstant(constant) + modifier.Amount, 0));
        }
    }

    private List<string>? GetSubIds(UnitModifier modifier)
    {
        if (string.IsNullOrEmpty(modifier.SubId)) return null;
        List<string> subIds = [.. modifier.SubId.Split(',')];
        foreach (string subId in subIds)
        {
            if (!Enum.TryParse(subId, true, out AbilityConstantType _) && !Enum.TryParse(subId, true, out AbilityVariableType _))
                _logger.LogError("could not parse subId: {0}", subId);
        }
        return subIds;
    }
}
