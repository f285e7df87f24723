using Engine;

namespace KalnClient;

/// <summary>Finds the shared looks by what they stand for.</summary>
public static partial class KalnVisuals
{
    private static KalnVisualConfiguration? configuration;
    private static OrderedDictionary<string, KalnUnitType> unitConfigMap = [];

    /// <summary>None before the application has loaded its catalogue.</summary>
    public static KalnVisualConfiguration? Configuration => configuration;

    public static void Init(KalnVisualConfiguration visualConfiguration, OrderedDictionary<string, KalnUnitType> units) =>
        (configuration, unitConfigMap) = (visualConfiguration, units);

    /// <summary>The portrait of a unit.</summary>
    public static Sprite? UnitSprite(string visualId) => unitConfigMap.GetValueOrDefault(visualId)?.Sprite?.asset as Sprite ?? configuration?.UnknownSprite;
}
