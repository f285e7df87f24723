namespace KalnBattle;

/// <summary>
/// The fixed rules that are in no configuration: which kinds of abilities, effects, traits, classes and affinities there are, and how they relate. The battle,
/// the meta game and the screens all use them, so that they agree.
/// </summary>
public static partial class StaticBattleRules
{
    /// <summary>The ability whose configuration the named one uses; null when it uses its own.</summary>
    public static string? GetOverridingAbilityForConfig(string abilityName)
    {
        if (Enum.TryParse(abilityName, out TriggeredAbilityType triggered))
        {
            if (TriggeredAbility.GetActiveAbilityUsedForConfig(triggered) is var active and not ActiveAbilityType.None) return active.ToString();
            if (TriggeredAbility.GetTriggeredAbilityUsedForConfig(triggered) is var other and not TriggeredAbilityType.None) return other.ToString();
        }
        if (Enum.TryParse(abilityName, out ActiveAbilityType ability))
        {
            if (ActiveAbility.GetActiveAbilityUsedForConfig(ability) is var active and not ActiveAbilityType.None) return active.ToString();
            if (ActiveAbility.GetPassiveAbilityUsedForConfig(ability) is var passive and not TriggeredAbilityType.None) return passive.ToString();
        }
        return null;
    }

    /// <summary>Damage of a normal attack that another ability launched belongs to that ability.</summary>
    public static AbilityOrEffect GetDamageSourceAbility(AbilityOrEffect currentAbility, AbilityOrEffect? triggeringAbility) =>
        triggeringAbility != null && currentAbility.ActiveAbility is { } active && ActiveAbility.IsRegularAttack(active)
            ? triggeringAbility.Value
            : currentAbility;
}
