/*
 * Configures the summoning abilities that share one course. No class here has a body: each hands
 * an element, the name of a thing and, for some, a way of arriving to CallingVisuals, which does
 * the showing. Where the arrival is left out, as for the spear and the shield, the base class
 * decides it.
 */
#nullable disable annotations // anyone who takes part may be missing
using Art;
using KalnBattle;

namespace KalnClient;

// Who joins

public sealed class ForwardSpotterVisuals() : CallingVisuals(Element.Plasma, "banner", Arrival.OnFoot);
public sealed class GetEmGrubbsVisuals() : CallingVisuals(Element.Toxic, "bug", Arrival.OnFoot);
public sealed class ZibbTankVisuals() : CallingVisuals(Element.Steel, "gear", Arrival.OnFoot);
public sealed class IncursionVisuals() : CallingVisuals(Element.Energy, "spear");

/// <summary>They tear themselves off, and push away who stood there.</summary>
public sealed class ItItchesVisuals() : CallingVisuals(Element.Blood, "bug", Arrival.Growing);
public sealed class MasterOfTheTutelariesVisuals() : CallingVisuals(Element.Steel, "shield");
public sealed class MightFromBelowVisuals() : CallingVisuals(Element.Psychic, "spike");
public sealed class ResurrectionOrbVisuals() : CallingVisuals(Element.Energy, "sun");
public sealed class ScarabHiveVisuals() : CallingVisuals(Element.Energy, "bug", Arrival.FromFar);
public sealed class SendInTheNextWaveVisuals() : CallingVisuals(Element.Blood, "banner", Arrival.OnFoot);
