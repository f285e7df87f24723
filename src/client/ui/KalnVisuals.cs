using Art;
using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>Finds the pictures, colours and templates that all screens share.</summary>
public static partial class KalnVisuals
{
    private static KalnVisualConfiguration? _configuration;
    private static OrderedDictionary<string, KalnUnitType> _unitConfigMap = [];

    /// <summary>Each thread has its own fields: games that are shown side by side run on one thread each.</summary>
    [ThreadStatic] private static IUnitProgression? _unitProgression;

    public static void SetUnitProgression(IUnitProgression? progression) => _unitProgression = progression;

    /// <summary>Null before the application has loaded its catalogue.</summary>
    public static KalnVisualConfiguration? Configuration => _configuration;

    public static void Init(KalnVisualConfiguration visualConfiguration, OrderedDictionary<string, KalnUnitType> units)
    {
        (_configuration, _unitConfigMap) = (visualConfiguration, units);
        foreach (var (i, frame) in (visualConfiguration?.PlayerAvatarFrames ?? []).Index()) frame.SceneObject?.Get<PlayerAvatarFrame>()?.SetIndex(i);
    }

    public static SceneObject? ThemeSpecificBattleGridOverlay(Boards.Theme theme) => _configuration?.ThemeSpecificBattleGridOverlay(theme);
    public static float ThemeSpecificUnitHeightOffset(Boards.Theme theme) => _configuration?.ThemeSpecificUnitHeightOffset(theme) ?? 0;

    /// <param name="unitId">The unit's id; a level in it does not matter.</param>
    /// <returns>The unit's looks; null when the catalogue does not have the unit.</returns>
    public static KalnUnitType? GetUnitVisuals(string unitId) => _unitConfigMap.GetValueOrDefault(UnitNamingConventions.GetUnitIdForUniverse(unitId));

    /// <summary>Whether players may see the unit's model. A unit that the catalogue lacks is drawn after its name.</summary>
    public static bool IsUnitReleaseReady(string unitId) => GetUnitVisuals(unitId) is not { isReady: false };

    /// <summary>The portrait of a unit.</summary>
    public static Sprite? UnitSprite(string visualId) => _unitConfigMap.GetValueOrDefault(visualId) is var unit && unit?.Sprite?.asset is Sprite own ? own
        : (unit?.IsMachineOfWar == true ? _configuration?.GenericMachineOfWarCharacterSprite : _configuration?.GenericCharacterSprite) ?? _configuration?.UnknownSprite;

    /// <summary>The picture in place of the portrait of a unit that is only announced.</summary>
    public static Sprite? UnitComingSoon(string visualId) => GetUnitVisuals(visualId)?.ComingSoonSprite?.asset as Sprite ?? _configuration?.GenericCharacterSprite ?? GeneralUnknownSprite();

    /// <summary>The icon of an effect. Where the catalogue has none, it is the icon for "no effect", or else one drawn for the effect's name.</summary>
    public static Sprite? UnitEffectSprite(EffectType unitEffect) =>
        Find(_configuration?.UnitEffectSpriteMap, unitEffect) ?? Find(_configuration?.UnitEffectSpriteMap, EffectType.None)
        ?? _configuration?.DefaultUnitEffectSprite ?? IconArt.Get("passive", unitEffect.ToString());

    /// <summary>Whether the catalogue has an icon for this very effect.</summary>
    public static bool HasUnitEffectSprite(EffectType unitEffect) => Find(_configuration?.UnitEffectSpriteMap, unitEffect) != null;

    /// <summary>The icon for what several effects do together.</summary>
    public static Sprite? UnitViewEffectSprite(ViewEffectType viewEffect) =>
        Find(_configuration?.UnitViewEffectSpriteMap, viewEffect)
        ?? (viewEffect == ViewEffectType.GenericBuff ? _configuration?.GenericBuffSprite : viewEffect == ViewEffectType.GenericDebuff ? _configuration?.GenericDebuffSprite : null)
        ?? Find(_configuration?.UnitViewEffectSpriteMap, ViewEffectType.None)
        ?? _configuration?.UnknownSprite;

    public static bool HasUnitViewEffectSprite(ViewEffectType viewEffect) => Find(_configuration?.UnitViewEffectSpriteMap, viewEffect) != null;

    public static Sprite? DamageTypeSprite(DamageType damageType) =>
        _configuration?.DamageTypeSprite(damageType) ?? Engine.Views.Theme.Icon(damageType == DamageType.Magical ? "magic" : "sword");

    /// <summary>The icon of armour against a type of damage.</summary>
    public static Sprite? ArmorTypeSprite(DamageType armorType) =>
        _configuration?.ArmorTypeSprite(armorType) ?? Engine.Views.Theme.Icon(armorType == DamageType.Magical ? "magic" : "armor");

    public static Sprite? UnitTraitSprite(UnitTrait trait) => Find(_configuration?.UnitTraitSpriteMap, trait) ?? IconArt.Get("passive", trait.ToString());

    public static Sprite? MowEnhancementIcon(MachineOfWarEventEnhancementType enhancementType) =>
        Find(_configuration?.MowEnhancementIcons, enhancementType) ?? IconArt.Get("item", GetEnhancementLook(enhancementType));

    /// <summary>The icon of an enhancement in a machines of war event, without a background.</summary>
    public static Sprite MowEnhancementSign(MachineOfWarEventEnhancementType enhancementType) => Engine.Views.Theme.Icon(IconArt.SignOf(GetEnhancementLook(enhancementType)))!;

    private static string GetEnhancementLook(MachineOfWarEventEnhancementType enhancementType) => enhancementType switch
    {
        MachineOfWarEventEnhancementType.Resurrect => "SpiritEpic", MachineOfWarEventEnhancementType.Heal => "HealUncommon", MachineOfWarEventEnhancementType.LifeSteal => "BloodEpic",
        MachineOfWarEventEnhancementType.Summons => "SquadRare", MachineOfWarEventEnhancementType.HitBoost => "SwordRare", MachineOfWarEventEnhancementType.Regeneration => "SleepUncommon",
        _ => "Gift",
    };

    /// <summary>Returns the substitute for a missing entry of the catalogue and logs its key, for the authors of the content.</summary>
    private static T AssertAndReturn<T>(string keyToAssert, T valueToReturn)
    {
        KalnViewLogger.Log("Value for key doesn't exist", KalnCore.LogTopic.KalnVisuals, KalnCore.LogLevel.Warning, KalnCore.StackDict.New("key", keyToAssert));
        return valueToReturn;
    }

    private static Sprite? Find<T>(EnumToSprite<T>[]? sprites, T key) where T : struct, Enum =>
        sprites == null ? null : Array.Find(sprites, entry => EqualityComparer<T>.Default.Equals(entry.Key, key))?.Value;
}
