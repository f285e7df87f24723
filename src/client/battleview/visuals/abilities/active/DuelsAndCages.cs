using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

// What takes hold of enemies, and what marks them for later

public sealed class DuelVisuals() : StyledAbilityVisuals(Element.Steel, "sword", Move.Curse);
public sealed class EnemyOfTheCrownVisuals() : StyledAbilityVisuals(Element.Blood, "crown", Move.Curse);

/// <summary>From now on they have eyes for nobody else.</summary>
public sealed class TauntVisuals() : StyledAbilityVisuals(Element.Fire, "shield")
{
    protected override IEnumerator Show()
    {
        yield return Curse();
        yield return TurnHere(GetRemainingEffectActivationsFor(EffectType.Taunted_OnlySpecificTargets));
    }
}

public sealed class TargetingProtocolsVisuals() : StyledAbilityVisuals(Element.Energy, "dart", Move.Aim);

/// <summary>Its light will fall there. The sign lies on the ground, also where somebody stands: it hides no face.</summary>
public sealed class TheLanternVisuals() : StyledAbilityVisuals(Element.Holy, "")
{
    protected override IEnumerator Show()
    {
        var places = GetConcerned().FindAll(other => other.How is Concern.Harm or Concern.Ground && !other.Message.WasExecuted).ConvertAll(other => other.Element is AUnitView { MainTile: { } tile } ? tile : other.Element);
        yield return Aim();
        foreach (var place in places) ShowThing("lantern", place, Gesture.Lie, 0.55f);
    }
}

/// <summary>Ring by ring away from the caster.</summary>
public sealed class TheWailingDoomStrikesVisuals() : StyledAbilityVisuals(Element.Blood, "wail")
{
    protected override IEnumerator Show() => Aim(place => Utils.Board.Geometry.GetDistance(Caster, place));
}

/// <summary>From his right to his left.</summary>
public sealed class TheWailingDoomSweepsVisuals() : StyledAbilityVisuals(Element.Blood, "scythe")
{
    protected override IEnumerator Show() => Aim(place => -AngleOf(place));
}

public sealed class TheWrathOfUlveshUnleashedVisuals() : StyledAbilityVisuals(Element.Fire, "flame", Move.Aim);
public sealed class ValkyrieStrikeVisuals() : StyledAbilityVisuals(Element.Steel, "ship", Move.Aim);
public sealed class ZavrithsFirestormVisuals() : StyledAbilityVisuals(Element.Psychic, "flame", Move.Aim);

/// <summary>Takes the wrath of all machines, and will let it go at once.</summary>
public sealed class SolarAtomizerVisuals() : StyledAbilityVisuals(Element.Fire, "sun")
{
    protected override IEnumerator Show()
    {
        yield return Draw(GetEffectRefreshingUnits(EffectType.MachineVengeance));
        yield return Aim();
    }
}

public sealed class GlimbrassCageVisuals() : StyledAbilityVisuals(Element.Holy, "cage", Move.Curse);
