using Art;
using KalnBattle;

namespace KalnClient;

/// <summary>Shows the claws of a dragon in his colour, or the fist of any other giant.</summary>
[Shows(ActiveAbilityType.NormalBossAttack)]
public sealed class NormalBossAttackVisuals : SpecialNormalAttackVisuals
{
    private string? Slash => Caster?.Abilities.Select(ability => ability.TriggeredAbility?.Type.ToString()).FirstOrDefault(name => name?.StartsWith("DragonSlash", StringComparison.Ordinal) == true);

    protected override Element? Own => Slash is { } name ? Looks.Of(name).Element : null;
    protected override string Thing => Slash is { } name ? Looks.Of(name).Thing : base.Thing;

    /// <summary>The claws leave a mark of their own, so dragons need no other symbol.</summary>
    protected override string Sign => Slash is null ? Thing : "";
    protected override void ShowBlow(IBoardElementView? struck) => ShowStruck(struck, 0.9f);
}
