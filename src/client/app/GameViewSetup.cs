/*
 * Carries data without logic: an asset with nullable references to battle markers, effects and a
 * sound, and a list of overkill entries by faction ID beside the defaults.
 */
using Engine;

namespace KalnClient;

/// <summary>The templates that all battles share.</summary>
public sealed class GameViewSetup : Asset
{
    public UnitSelectionVisualization? kalnUnitSelectionVisualization;
    public TileSelectionVisualization? kalnTileSelectionVisualization;
    public SceneObject? healingEffect, repairEffect, hitEffect, defaultOverkillEffect;

    public UnitSpotlight? UnitSpotlightPrefab;

    /// <summary>The effects by visual variant.</summary>
    public SceneObject[] reviveEffects = [];
    public SoundEvent? defaultOverkillSound;
    public List<FactionOverkill> customOverkillEffects = [];
}

/// <summary>
/// Effect and sound can be null independently, so an entry may set only one; check each before use.
/// </summary>
public sealed class FactionOverkill
{
    public string FactionId = "";
    public SceneObject? OverkillEffect;
    public SoundEvent? OverkillSound;
}
