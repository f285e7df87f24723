/*
 * Turns the values of three enums into text through Enum.GetName, which returns the stored name of
 * a member. For a value that no member has it returns null, and ToString then supplies the text,
 * so callers never get null.
 */
namespace KalnBattle;

public static class ActiveAbilityTypeExtensions
{
    /// <summary>The member's name, without making a new text.</summary>
    public static string ToCachedString(this ActiveAbilityType activeAbilityType) => Enum.GetName(activeAbilityType) ?? activeAbilityType.ToString();
}

public static class TriggeredAbilityTypExtensions
{
    /// <inheritdoc cref="ActiveAbilityTypeExtensions.ToCachedString"/>
    public static string ToCachedString(this TriggeredAbilityType triggeredAbilityType) =>
        Enum.GetName(triggeredAbilityType) ?? triggeredAbilityType.ToString();
}

public static class DamageProfileTypeExtensions
{
    /// <inheritdoc cref="ActiveAbilityTypeExtensions.ToCachedString"/>
    public static string ToCachedString(this DamageProfileType damageProfileType) => Enum.GetName(damageProfileType) ?? damageProfileType.ToString();
}
