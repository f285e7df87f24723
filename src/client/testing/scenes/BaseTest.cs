using Art;
using Engine;
using KalnBattle;
using KalnMeta;
using MetaAbility = KalnMeta.UnitAbility;

namespace KalnClient;

/// <summary>Shows something of the game on made-up heroes and answers, without a player. Each scene is a page of the gallery and adjusts the stand-ins to what it needs.</summary>
public abstract class BaseTest : GalleryPage
{
    private static GameContent? _content;

    protected TestUnitProgression _unitProgression = null!;
    protected TestWavesProgression _wavesProgression = null!;
    protected IWidgetPool _widgetPool = null!;
    protected TooltipManager _tooltipManager = null!;

    public override int Order => 75;

    protected internal static GameConfigDto GameConfig => (_content ??= GameContent.Load(Path.GetDirectoryName(ContentFolder.Of("game"))!)).Config;

    public sealed override void Open(GallerySheet sheet)
    {
        sheet.Ground();
        // Displays of battles fill the screen.
        sheet.Bare = true;
        ResetAllProgressions();
        Show(sheet);
    }

    /// <summary>Whatever a scene has changed about the stand-ins is gone.</summary>
    public void ResetAllProgressions()
    {
        UnitArt.Know(GameConfig.units.lineup.Select(it => new UnitConfiguration { Id = it.Key, Faction = it.Value.FactionId }));
        Dictionary<string, IUnitModel> known = [];
        _unitProgression = TestDouble.New<TestUnitProgression>(it =>
        {
            it._GetUnit = it._GetUnitOfAnyKind = id => known.TryGetValue(id, out var unit) ? unit : known[id] = GetUnit(id).Object;
            it.AllUnits = [.. GameConfig.units.lineup.Keys.Select(it._GetUnit)];
        });
        _wavesProgression = TestDouble.New<TestWavesProgression>(it => it.SetTest(this));
        (_widgetPool, _tooltipManager) = (new WidgetPool(), TooltipManager.Create(null));
        _tooltipManager.SceneObject.KeepAcrossScenes = false;
    }

    /// <summary>One that nobody has configured still has its name.</summary>
    public static TestUnitModel GetUnit(string unitId)
    {
        var it = TestUnitModel.CreateSpecificUnit(unitId);
        if (!GameConfig.units.lineup.TryGetValue(unitId, out var unit)) return it;
        var stats = unit.stats;
        it._Stats = new()
        {
            Health = stats.Health, Damage = stats.Damage, Armor = stats.Armor, CritChance = stats.CritChance, CritDamage = stats.CritDamage, BlockChance = stats.BlockChance, BlockDamage = stats.BlockDamage,
            DamageType = unit.DamageType, ArmorType = unit.ArmorType, Range = unit.Range, Movement = unit.Movement,
        };
        it._Properties = new() { FactionId = unit.FactionId, Affinity = unit.GetAffinity(), Class = unit.Class, Traits = unit.traits };
        it._ActiveAbility = new MetaAbility { Id = unit.PrimaryAbility, Level = new(1), IsActive = true, IsPrimary = true };
        it._PassiveAbility = new MetaAbility { Id = unit.SecondaryAbility, Level = new(1), IsActive = unit.activeAbilities?.Count > 1 };
        it._Index = GameConfig.units.sorting?.IndexOf(unitId) ?? -1;
        it._CanXpBookBeConsumed = OperationRequirements.Ready;
        it._CurrentProgressionLevel = stats.ProgressionIndex;
        it._GetRarity = (UnitRarity)Math.Clamp(stats.ProgressionIndex, 0, (int)UnitRarity.Legendary);
        it._IsMachineOfWar = () => unit.traits?.Contains(UnitTrait.MachineOfWar) == true;
        return it;
    }

    /// <summary>Fewer where there are not so many.</summary>
    public List<IUnitModel> SomeRandomUnits(int count) => [.. _unitProgression.AllUnits.Where(it => !it.IsMachineOfWar()).OrderBy(_ => Rng.Value()).Take(count)];

    public string SomeRandomChestIdWithValidChestType() => Some([.. GameConfig.loot.chests.Where(it => it.Value.TrueForAll(chest => !string.IsNullOrEmpty(chest.type))).Select(it => it.Key)]);

    protected static AvatarData SomeRandomAvatar() => new(Some(GameConfig.avatars).avatarId, Some(KalnVisuals.GetAllFrameIds()));
    protected static Rarity SomeRandomRarity() => Some(Enum.GetValues<Rarity>());
    protected static T Some<T>(IReadOnlyList<T> all) => all[Rng.Range(0, all.Count)];

    /// <summary>Gives it what the menus would give it.</summary>
    protected T InitScreen<T>() where T : Screen
    {
        var screen = new SceneObject(typeof(T).Name, typeof(RectTransform)).Add<T>();
        screen.InitServices(_widgetPool, _tooltipManager, null);
        return screen;
    }

    protected abstract void Show(GallerySheet sheet);
}
