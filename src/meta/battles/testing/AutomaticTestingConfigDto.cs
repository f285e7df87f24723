/*
 * Describes test battles as plain data that is read from JSON. A configuration holds a battle, the
 * battle holds a game mode, and most modes hold sources that say where boards, units and machines
 * come from. Modes and sources are interfaces, so each has a converter at the end that links a
 * type value to the class to create. The initial values of the fields serve as the defaults of a
 * new description. AutomaticTestingBattleConfigFactory later chooses its path by the class of the
 * mode, so a new mode needs a class, a converter entry and a branch there.
 */
using KalnBattle;
using KalnCore;
using Newtonsoft.Json;

namespace KalnMeta;

/// <summary>Describes battles that the computer plays against itself to find faults. Developers write these descriptions.</summary>
public class AutomaticTestingConfigDto
{
    public string? name;
    /// <summary>
    /// A new configuration is already complete: it starts with a battle, which in turn starts with
    /// an arena mode.
    /// </summary>
    public AutomaticTestingBattleConfigDto? battle = new();

    /// <summary>Whether the configuration takes part when all are loaded.</summary>
    public bool active;

    /// <summary>How often the configuration is drawn, compared with others.</summary>
    public float weight = 1;

    /// <summary>In percent.</summary>
    public int chanceToUseLowFPS;
}

public class AutomaticTestingBattleConfigDto
{
    /// <summary>
    /// Nullable because JSON may set it to null, but the battle factory throws
    /// ArgumentOutOfRangeException for null as well as for a class it has no branch for.
    /// </summary>
    public IAutomaticGameModeDto? gameMode = new PvpAutomaticGameModeDto();

    /// <summary>Whether to begin at a random battle of the mode. Otherwise they are played in order from the first.</summary>
    public bool StartAtRandomConfigPointer = true;
}

/// <summary>
/// An interface cannot be instantiated, so the converter has to decide which class to create
/// wherever a member is declared with this type.
/// </summary>
[JsonConverter(typeof(IAutomaticGameModeDtoJsonConverter))]
public interface IAutomaticGameModeDto
{
    /// <summary>
    /// Must be the exact name of a GameMode member, because GetGameMode parses it. The classes use
    /// nameof, so renaming a member changes this text along with it.
    /// </summary>
    string type { get; }
    /// <summary>
    /// Throws when the name is unknown. As a default interface method it can be called only through
    /// a reference of the interface type, not through one of the concrete class.
    /// </summary>
    GameMode GetGameMode() => Enum.Parse<GameMode>(type);
}

public class CampaignAutomaticGameModeDto : IAutomaticGameModeDto
{
    public string type => nameof(GameMode.Campaign);
    public bool testAllCampaigns;
    public List<CampaignTypeAndIdForAutomaticTesting> campaigns = [];

    /// <summary>Whether the heroes whom the campaign demands fight, in place of <see cref="teamUnitSource"/>.</summary>
    public bool useDefaultCampaignPlayerUnits;
    public IAutomaticUnitSourceDto? teamUnitSource = new CustomUnitSourceDto();
}

public class CampaignTypeAndIdForAutomaticTesting
{
    public CampaignType type;
    public string? campaignId;
}

public class PvpAutomaticGameModeDto : IAutomaticGameModeDto
{
    public string type => nameof(GameMode.PvP);
    /// <summary>
    /// Uses the arena boards in turn and so needs no list, unlike the random source with which
    /// SyncPvpAutomaticGameModeDto starts.
    /// </summary>
    public IAutomaticTestingBoardSourceDto? BoardSource = new PvpBoardsAutomaticTestingBoardSourceDto();
    /// <summary>
    /// Each team gets an object of its own, so narrowing the choice for one team leaves the other
    /// unchanged.
    /// </summary>
    public IAutomaticUnitSourceDto? Team1UnitSource = new CustomUnitSourceDto(), Team2UnitSource = new CustomUnitSourceDto();
    public IAutomaticMachineOfWarSourceDto? Team1MachineSource = new CustomMachineOfWarSourceDto(), Team2MachineSource = new CustomMachineOfWarSourceDto();
    /// <summary>
    /// Even when true, AutomaticTestingPvpConfigFactory adds abilities only to battles with an even
    /// number.
    /// </summary>
    public bool AddEnvironmentAbilities = true;
}

public class GuildBossAutomaticGameModeDto : IAutomaticGameModeDto
{
    public string type => nameof(GameMode.GuildBoss);

    /// <summary>In percent.</summary>
    public int UseMachineProbability = 100;
    public IAutomaticUnitSourceDto? teamUnitSource = new CustomUnitSourceDto();
    public IAutomaticMachineOfWarSourceDto? machineUnitSource = new CustomMachineOfWarSourceDto();
    /// <summary>
    /// There is no board source in this mode, because each entry brings its board along with its
    /// boss.
    /// </summary>
    public List<GuildBossMapAutomaticTest> Battles = [];
}

/// <summary>A boss with up to two helpers.</summary>
public class GuildBossMapAutomaticTest
{
    public string BossUnitId = "", BoardId = "";
    public string? ExtraUnit, ExtraUnit2;
}

/// <summary>
/// Has no options: the battle factory passes only the battle number on and ignores the object
/// itself.
/// </summary>
public class SalvageRunAutomaticGameModeDto : IAutomaticGameModeDto
{
    /// <summary>
    /// The enum calls this mode TreasureBeach, so that is the type value here and not the name of
    /// the class.
    /// </summary>
    public string type => nameof(GameMode.TreasureBeach);
}

public class SyncPvpAutomaticGameModeDto : IAutomaticGameModeDto
{
    public string type => nameof(GameMode.SyncPVP);
    /// <summary>
    /// The battle factory asks only whether this is Territories and treats the other values as
    /// infested.
    /// </summary>
    public SyncPvpRuleSet rules = SyncPvpRuleSet.Boosts_Infested;
    /// <summary>
    /// The random source starts with an empty list, so a description has to name boards for this
    /// mode or choose the other source.
    /// </summary>
    public IAutomaticTestingBoardSourceDto? BoardSource = new RandomAutomaticTestingBoardSourceDto();
    public IAutomaticUnitSourceDto? Team1UnitSource = new CustomUnitSourceDto(), Team2UnitSource = new CustomUnitSourceDto();
    public IAutomaticMachineOfWarSourceDto? Team1MachineSource = new CustomMachineOfWarSourceDto(), Team2MachineSource = new CustomMachineOfWarSourceDto();
}

public class LinearHeroEventAutomaticGameModeDto : IAutomaticGameModeDto
{
    public string type => nameof(GameMode.LinearHeroEvent);

    /// <summary>Required; it has no default.</summary>
    public IAutomaticUnitSourceDto? Team1UnitSource;
}

public class LegendaryEventAutomaticGameModeDto : IAutomaticGameModeDto
{
    public string type => nameof(GameMode.LegendaryEvent);
    public IAutomaticUnitSourceDto? Team1UnitSource = new CustomUnitSourceDto();
}

/// <summary>
/// Has the same sources as the arena mode but no switch for environment abilities, since its
/// factory requests them regardless.
/// </summary>
public class GuildWarAutomaticGameModeDto : IAutomaticGameModeDto
{
    public string type => nameof(GameMode.GuildWars);
    public IAutomaticTestingBoardSourceDto? BoardSource = new PvpBoardsAutomaticTestingBoardSourceDto();
    public IAutomaticUnitSourceDto? Team1UnitSource = new CustomUnitSourceDto(), Team2UnitSource = new CustomUnitSourceDto();
    public IAutomaticMachineOfWarSourceDto? Team1MachineSource = new CustomMachineOfWarSourceDto(), Team2MachineSource = new CustomMachineOfWarSourceDto();
}

public class MachinesOfWarEventAutomaticGameModeDto : IAutomaticGameModeDto
{
    public string type => nameof(GameMode.MachinesOfWarEvent);

    /// <summary>Whether to take the battles of running events in place of built-in ones. The same goes for the classes below.</summary>
    public bool UseLiveEventConfigs;
    public IAutomaticUnitSourceDto? Team1UnitSource = new CustomUnitSourceDto();
    /// <summary>
    /// The sides are described unevenly: the first has only a unit source, the second only a
    /// machine source.
    /// </summary>
    public IAutomaticMachineOfWarSourceDto? Team2MachineSource = new CustomMachineOfWarSourceDto();
}

public class SurvivalAutomaticGameModeDto : IAutomaticGameModeDto
{
    public string type => nameof(GameMode.Survival);
    public bool UseLiveEventConfigs;
    public IAutomaticUnitSourceDto? Team1UnitSource = new CustomUnitSourceDto();
}

public class CampaignEventAutomaticGameModeDto : IAutomaticGameModeDto
{
    public string type => nameof(GameMode.CampaignEvent);
    public bool UseLiveEventConfigs;
    public IAutomaticUnitSourceDto? Team1UnitSource = new CustomUnitSourceDto();
}

/// <summary>
/// A new value also needs an entry in the Creators of IAutomaticTestingBoardSourceDtoJsonConverter.
/// </summary>
public enum AutomaticTestingBoardSourceType { Random = 0, AllPvp = 1 }

/// <summary>
/// Has no members; the class of the object alone tells which way of choosing a board is meant.
/// </summary>
[JsonConverter(typeof(IAutomaticTestingBoardSourceDtoJsonConverter))]
public interface IAutomaticTestingBoardSourceDto;

/// <summary>Draws one of the listed boards.</summary>
public class RandomAutomaticTestingBoardSourceDto : IAutomaticTestingBoardSourceDto
{
    public List<BoardIdWithSpawnpointSetDto> Boards = [];
}

/// <summary>Takes the boards of arena battles in turn.</summary>
public class PvpBoardsAutomaticTestingBoardSourceDto : IAutomaticTestingBoardSourceDto;

public class BoardIdWithSpawnpointSetDto
{
    public string BoardId = "";
    public int SpawnpointSet;

    /// <summary>
    /// Gives the board and the set separated by a space, for example "arena 2".
    /// </summary>
    public override string ToString() => $"{BoardId} {SpawnpointSet}";
}

public enum AutomaticUnitSourceType { Custom = 0 }
/// <summary>
/// Random is 0 and therefore what a field of this type holds when nothing sets it.
/// </summary>
public enum AutomaticBattleUnitPickerStyle { Random = 0, First = 1 }

[JsonConverter(typeof(IAutomaticUnitSourceDtoJsonConverter))]
public interface IAutomaticUnitSourceDto;

/// <summary>Takes all units except for those that are excluded.</summary>
public class CustomUnitSourceDto : IAutomaticUnitSourceDto
{
    public UnitRarity rarity = UnitRarity.Common;

    /// <summary>Whether only the listed units are taken, whatever the other fields say.</summary>
    public bool hardcodeUnits;
    /// <summary>
    /// Read only in connection with hardcodeUnits; filling the list alone does not switch to the
    /// listed units.
    /// </summary>
    public List<string>? hardcodedUnitIds = [];
    /// <summary>
    /// The initial value belongs to the second field only: onlyConfigReleased starts as false and
    /// onlyVisualsReady as true. A new description thus admits units that are not yet released.
    /// </summary>
    public bool onlyConfigReleased, onlyVisualsReady = true;
    /// <summary>
    /// Here too each field has its own initial value. Heroes are admitted at first, while the other
    /// four kinds are left out. The fields are set from JSON by these exact spellings, so renaming
    /// one would cut it off from existing descriptions.
    /// </summary>
    public bool excludeHeroes, excludeNpcs = true, exludeObjects = true, exludeSteppables = true, exludePowerUps = true;
    public string? factionId = "";
    public List<string>? excludedUnitIds = [], guaranteedEveryBattleUnitIds = [];
    /// <summary>
    /// Has no initial value of its own and so starts as Random, the member with the value 0.
    /// </summary>
    public AutomaticBattleUnitPickerStyle unitPickerStyle;
}

[JsonConverter(typeof(IAutomaticMachineOfWarSourceDtoJsonConverter))]
public interface IAutomaticMachineOfWarSourceDto
{
    /// <summary>
    /// A class name and not an enum value as in the game modes, because the converter for machines
    /// looks classes up by name.
    /// </summary>
    string Type { get; }
}

/// <inheritdoc cref="CustomUnitSourceDto"/>
public class CustomMachineOfWarSourceDto : IAutomaticMachineOfWarSourceDto
{
    /// <summary>
    /// Must equal the key in the converter's Types. Both use nameof, so they stay equal when the
    /// class is renamed, but descriptions already written would still carry the old name.
    /// </summary>
    public string Type => nameof(CustomMachineOfWarSourceDto);
    public UnitRarity rarity = UnitRarity.Common;
    public bool hardcodeUnits;
    public List<string>? hardcodedIds = [];
    /// <summary>
    /// As with units, only the second field starts as true.
    /// </summary>
    public bool onlyConfigReleased, onlyVisualsReady = true;
    public List<string>? excludedIds = [];
    public string? factionId = "";
}

public sealed class IAutomaticGameModeDtoJsonConverter : AEnumTypeToClassJsonConverter<GameMode, IAutomaticGameModeDto>
{
    /// <summary>
    /// Each key must match the type value of the class it creates; TreasureBeach, for instance,
    /// leads to SalvageRunAutomaticGameModeDto. The entries are functions, so each call makes a
    /// fresh object and two descriptions do not share one.
    /// </summary>
    protected override IReadOnlyDictionary<GameMode, Func<IAutomaticGameModeDto>> Creators => new Dictionary<GameMode, Func<IAutomaticGameModeDto>>
    {
        [GameMode.PvP] = () => new PvpAutomaticGameModeDto(),
        [GameMode.Campaign] = () => new CampaignAutomaticGameModeDto(),
        [GameMode.GuildBoss] = () => new GuildBossAutomaticGameModeDto(),
        [GameMode.TreasureBeach] = () => new SalvageRunAutomaticGameModeDto(),
        [GameMode.GuildWars] = () => new GuildWarAutomaticGameModeDto(),
        [GameMode.LinearHeroEvent] = () => new LinearHeroEventAutomaticGameModeDto(),
        [GameMode.LegendaryEvent] = () => new LegendaryEventAutomaticGameModeDto(),
        [GameMode.MachinesOfWarEvent] = () => new MachinesOfWarEventAutomaticGameModeDto(),
        [GameMode.Survival] = () => new SurvivalAutomaticGameModeDto(),
        [GameMode.CampaignEvent] = () => new CampaignEventAutomaticGameModeDto(),
        [GameMode.SyncPVP] = () => new SyncPvpAutomaticGameModeDto(),
    };

    /// <summary>
    /// Has to name the same mode that CreateDefault builds. AutomaticTestingBattleConfigDto starts
    /// with that mode too, so change the three together.
    /// </summary>
    protected override GameMode DefaultType => GameMode.PvP;
    protected override IAutomaticGameModeDto CreateDefault() => new PvpAutomaticGameModeDto();
}

public sealed class IAutomaticTestingBoardSourceDtoJsonConverter : AEnumTypeToClassJsonConverter<AutomaticTestingBoardSourceType, IAutomaticTestingBoardSourceDto>
{
    /// <summary>
    /// The Random entry reuses CreateDefault, so an explicit Random and the default give the same
    /// kind of object.
    /// </summary>
    protected override IReadOnlyDictionary<AutomaticTestingBoardSourceType, Func<IAutomaticTestingBoardSourceDto>> Creators =>
        new Dictionary<AutomaticTestingBoardSourceType, Func<IAutomaticTestingBoardSourceDto>>
        {
            [AutomaticTestingBoardSourceType.Random] = CreateDefault,
            [AutomaticTestingBoardSourceType.AllPvp] = () => new PvpBoardsAutomaticTestingBoardSourceDto(),
        };

    /// <summary>
    /// Differs from the initial value in the arena and guild war modes, which start with the arena
    /// boards.
    /// </summary>
    protected override AutomaticTestingBoardSourceType DefaultType => AutomaticTestingBoardSourceType.Random;
    protected override IAutomaticTestingBoardSourceDto CreateDefault() => new RandomAutomaticTestingBoardSourceDto();
}

public sealed class IAutomaticUnitSourceDtoJsonConverter : AEnumTypeToClassJsonConverter<AutomaticUnitSourceType, IAutomaticUnitSourceDto>
{
    /// <summary>
    /// The only entry is also the default. A further kind of source needs an enum value, a class
    /// and an entry here.
    /// </summary>
    protected override IReadOnlyDictionary<AutomaticUnitSourceType, Func<IAutomaticUnitSourceDto>> Creators =>
        new Dictionary<AutomaticUnitSourceType, Func<IAutomaticUnitSourceDto>> { [AutomaticUnitSourceType.Custom] = CreateDefault };

    protected override AutomaticUnitSourceType DefaultType => AutomaticUnitSourceType.Custom;
    protected override IAutomaticUnitSourceDto CreateDefault() => new CustomUnitSourceDto();
}

public sealed class IAutomaticMachineOfWarSourceDtoJsonConverter : ATypeToClassJsonConverter<IAutomaticMachineOfWarSourceDto>
{
    /// <summary>
    /// Maps names to types instead of functions, unlike the converters above, because this one
    /// derives from a different base class.
    /// </summary>
    protected override IReadOnlyDictionary<string, Type> Types => new Dictionary<string, Type> { [nameof(CustomMachineOfWarSourceDto)] = typeof(CustomMachineOfWarSourceDto) };
    /// <summary>
    /// The same class as the single entry above, so the default and the explicit name lead to the
    /// same type.
    /// </summary>
    protected override Type DefaultType => typeof(CustomMachineOfWarSourceDto);
}
