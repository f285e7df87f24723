using Art;
using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>Finds the shared looks by what they stand for.</summary>
public static partial class KalnVisuals
{
    private static KalnVisualConfiguration? _configuration;
    private static OrderedDictionary<string, KalnUnitType> _unitConfigMap = [];

    /// <summary>Games that are shown side by side, one a thread, have one each.</summary>
    [ThreadStatic] private static IUnitProgression? _unitProgression;

    public static void SetUnitProgression(IUnitProgression? progression) => _unitProgression = progression;

    /// <summary>None before the application has loaded its catalogue.</summary>
    public static KalnVisualConfiguration? Configuration => _configuration;

    public static void Init(KalnVisualConfiguration visualConfiguration, OrderedDictionary<string, KalnUnitType> units)
    {
        (_configuration, _unitConfigMap) = (visualConfiguration, units);
        foreach (var (i, frame) in (visualConfiguration?.PlayerAvatarFrames ?? []).Index()) frame.SceneObject?.Get<PlayerAvatarFrame>()?.SetIndex(i);
    }

    public static SceneObject? ThemeSpecificBattleGridOverlay(Boards.Theme theme) => _configuration?.ThemeSpecificBattleGridOverlay(theme);
    public static float ThemeSpecificUnitHeightOffset(Boards.Theme theme) => _configuration?.ThemeSpecificUnitHeightOffset(theme) ?? 0;

    /// <param name="unitId">The level in it does not count.</param>
    /// <returns>None for a unit that the catalogue does not have.</returns>
    public static KalnUnitType? GetUnitVisuals(string unitId) => _unitConfigMap.GetValueOrDefault(UnitNamingConventions.GetUnitIdForUniverse(unitId));

    /// <summary>The portrait of a unit.</summary>
    public static Sprite? UnitSprite(string visualId) => _unitConfigMap.GetValueOrDefault(visualId) is var unit && unit?.Sprite?.asset is Sprite own ? own
        : (unit?.IsMachineOfWar == true ? _configuration?.GenericMachineOfWarCharacterSprite : _configuration?.GenericCharacterSprite) ?? _configuration?.UnknownSprite;

    /// <summary>In place of the portrait of a unit that is announced.</summary>
    public static Sprite? UnitComingSoon(string visualId) => GetUnitVisuals(visualId)?.ComingSoonSprite?.asset as Sprite ?? _configuration?.GenericCharacterSprite ?? GeneralUnknownSprite();

    /// <summary>The icon of an effect; that of no effect stands in for a missing one, or else a sign drawn for its name.</summary>
    public static Sprite? UnitEffectSprite(EffectType unitEffect) =>
        Find(_configuration?.UnitEffectSpriteMap, unitEffect) ?? Find(_configuration?.UnitEffectSpriteMap, EffectType.None)
        ?? _configuration?.DefaultUnitEffectSprite ?? IconArt.Get("passive", unitEffect.ToString());

    /// <summary>The sign of what several effects do together.</summary>
    public static Sprite? UnitViewEffectSprite(ViewEffectType viewEffect) =>
        Find(_configuration?.UnitViewEffectSpriteMap, viewEffect)
        ?? (viewEffect == ViewEffectType.GenericBuff ? _configuration?.GenericBuffSprite : viewEffect == ViewEffectType.GenericDebuff ? _configuration?.GenericDebuffSprite : null)
        ?? Find(_configuration?.UnitViewEffectSpriteMap, ViewEffectType.None)
        ?? _configuration?.UnknownSprite;

    public static bool HasUnitViewEffectSprite(ViewEffectType viewEffect) => Find(_configuration?.UnitViewEffectSpriteMap, viewEffect) != null;

    public static Sprite? DamageTypeSprite(DamageType damageType) =>
        _configuration?.DamageTypeSprite(damageType) ?? Engine.Views.Theme.Icon(damageType == DamageType.Magical ? "magic" : "sword");

    /// <summary>The sign of armour against this kind of damage.</summary>
    public static Sprite? ArmorTypeSprite(DamageType armorType) =>
        _configuration?.ArmorTypeSprite(armorType) ?? Engine.Views.Theme.Icon(armorType == DamageType.Magical ? "magic" : "armor");

    public static Sprite? UnitTraitSprite(UnitTrait trait) => Find(_configuration?.UnitTraitSpriteMap, trait) ?? IconArt.Get("passive", trait.ToString());

    public static Sprite? MowEnhancementIcon(MachineOfWarEventEnhancementType enhancementType) =>
        Find(_configuration?.MowEnhancementIcons, enhancementType) ?? IconArt.Get("item", GetEnhancementLook(enhancementType));

    /// <summary>The same sign without a ground of its own.</summary>
    public static Sprite MowEnhancementSign(MachineOfWarEventEnhancementType enhancementType) => Engine.Views.Theme.Icon(IconArt.SignOf(GetEnhancementLook(enhancementType)))!;

    private static string GetEnhancementLook(MachineOfWarEventEnhancementType enhancementType) => enhancementType switch
    {
        MachineOfWarEventEnhancementType.Resurrect => "SpiritEpic", MachineOfWarEventEnhancementType.Heal => "HealUncommon", MachineOfWarEventEnhancementType.LifeSteal => "BloodEpic",
        MachineOfWarEventEnhancementType.Summons => "SquadRare", MachineOfWarEventEnhancementType.HitBoost => "SwordRare", MachineOfWarEventEnhancementType.Regeneration => "SleepUncommon",
        _ => "Gift",
    };

    /// <summary>What stands in for something that the catalogue lacks. Whoever made the content reads of it.</summary>
    private static T AssertAndReturn<T>(string keyToAssert, T valueToReturn)
    {
        KalnViewLogger.Log("Value for key doesn't exist", KalnCore.LogTopic.KalnVisuals, KalnCore.LogLevel.Warning, KalnCore.StackDict.New("key", keyToAssert));
        return valueToReturn;
    }

    private static Sprite? Find<T>(EnumToSprite<T>[]? sprites, T key) where T : struct, Enum =>
        sprites == null ? null : Array.Find(sprites, entry => EqualityComparer<T>.Default.Equals(entry.Key, key))?.Value;
}
