/*
 * Holds the visuals of units, tiles, boards and tutorials for battles and answers lookups in them.
 * Units are looked up through a map that is built from the list on first use and then kept, while
 * tiles and boards are read from their lists at each call. GetTutorials joins the built-in
 * tutorials with those made from the configuration, then lets steps borrow conversations from
 * other tutorials. A second catalogue finds the visuals of effects and abilities by searching its
 * lists for the first match.
 */
using System.Diagnostics.CodeAnalysis;
using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>The catalogue of all visuals for battles.</summary>
public sealed class KalnUniverse : Asset, ITileConfigurationSource, IBoardConfigurationSource, IReleasableUnitsSource
{
    public List<KalnUnitType?> Units = [];
    public List<KalnVisualTileConfiguration> Tiles = [];
    public List<BoardConfiguration> Boards = [];
    public List<Tutorial> Tutorials = [];
    public KalnVisualConfiguration VisualConfiguration = new();
    public SpawnPointViewDefinition? SpawnPoint, MachineOfWarSpawnPoint;

    /// <summary>For the level editor.</summary>
    public SceneObject? BossPlatform_Editor;
    /// <summary>
    /// Null until UnitConfigMap is first read. Nothing resets it, so Units must be complete by
    /// then; units added later are not found.
    /// </summary>
    private OrderedDictionary<string, KalnUnitType>? _unitConfigMap;

    /// <summary>The units by ID. If an ID appears twice, the first entry counts.</summary>
    public OrderedDictionary<string, KalnUnitType> UnitConfigMap
    {
        get
        {
            if (_unitConfigMap != null) return _unitConfigMap;
            _unitConfigMap = [];
            foreach (var unit in Units)
            {
                // An empty entry is only logged and skipped, so the remaining units stay usable.
                if (unit == null)
                {
                    KalnViewLogger.Log("KalnUniverse: unit is null", LogTopic.Units, LogLevel.Warning);
                }
                else if (!_unitConfigMap.TryAdd(unit.unitId, unit))
                {
                    KalnViewLogger.Log("KalnUniverse: unit is configured twice", LogTopic.Units, LogLevel.Error, StackDict.New("unitId", unit.unitId));
                }
            }
            return _unitConfigMap;
        }
    }

    /// <summary>
    /// In the order of Units, because the map keeps the order in which entries were added.
    /// </summary>
    public IEnumerable<string> ConfiguredUnitIds => UnitConfigMap.Keys;
    public bool TryGetUnitVisualConfig(string unitId, [NotNullWhen(true)] out KalnUnitType? unitType) => UnitConfigMap.TryGetValue(unitId, out unitType);
    public bool IsUnitInUniverse(string unitId) => UnitConfigMap.ContainsKey(unitId);
    /// <summary>
    /// False both for an unknown ID and for a known unit that isn't ready.
    /// </summary>
    public bool IsUnitReleasable(string unitId) => TryGetUnitVisualConfig(unitId, out var unitType) && unitType.isReady;
    public List<TileConfiguration> GetTileConfigurations() => Tiles.ConvertAll(tile => tile.Configuration);
    /// <summary>
    /// Returns the first board with this ID, or null if there is none.
    /// </summary>
    public BoardConfiguration? GetBoard(string boardId) => Boards.Find(board => board.Id == boardId);

    /// <summary>Makes the shared visuals available to all screens.</summary>
    public void InitializeVisualization() => KalnVisuals.Init(VisualConfiguration, UnitConfigMap);

    /// <summary>Returns the built-in tutorials and one for each dialogue in the game's configuration.</summary>
    public List<Tutorial> GetTutorials(Dictionary<string, List<TutorialDialogDto>>? dialoguesFromConfig)
    {
        // A new list, so that repeated calls don't pile up generated tutorials in Tutorials.
        List<Tutorial> tutorials = [.. Tutorials];
        foreach (var (id, dialogue) in dialoguesFromConfig ?? []) tutorials.Add(CreateTutorial(id, dialogue));
        // Must come after the loop, so that built-in and configured tutorials can borrow from each
        // other.
        SetConversationsFromOtherTutorials(tutorials);
        return tutorials;
    }

    /// <summary>If a step names another tutorial, it gets the conversation of that tutorial's first step.</summary>
    public static void SetConversationsFromOtherTutorials(List<Tutorial> tutorials)
    {
        Dictionary<string, Tutorial> byId = [];
        // The first tutorial with an ID is the source. GetTutorials puts the built-in ones first,
        // so they win over configured ones with the same ID.
        foreach (var tutorial in tutorials) byId.TryAdd(tutorial.id, tutorial);
        foreach (var part in tutorials.SelectMany(tutorial => tutorial.modals))
        {
            // A step keeps its own conversation if the named tutorial is unknown, has no steps or
            // has no dialog in its first step. There is one pass in list order: if A borrows from
            // B and B from C, A gets C's conversation only if B comes before A.
            if (part.dialog is { conversationSource: TutorialConversationSource.FromOtherTutorial } dialog
                && byId.TryGetValue(dialog.conversationSourceTutorialId ?? "", out var source) && source.modals is [{ dialog: { } sourceDialog }, ..])
            {
                dialog.SetConversation(sourceDialog.GetConversation());
            }
        }
    }

    private static Tutorial CreateTutorial(string id, List<TutorialDialogDto> dialogue)
    {
        // The whole dialogue becomes one part, so a single line marked isBeforeDeploy, say one of
        // three, moves all of them before the deployment. Without lines it is false. A line
        // without text keys gets an empty list.
        Tutorial.TutorialPart part = new()
        {
            name = "Dialogue",
            isBeforeDeploy = dialogue.Exists(line => line.isBeforeDeploy),
            dialog = new Dialog().SetConversation(dialogue.ConvertAll(line => new TutorialDialoguePartConfig
            {
                NameLocalizationKey = line.nameKey,
                AssetName = line.assetName,
                BackgroundAssetName = line.backgroundAssetName,
                Position = line.position,
                ViewingDirection = line.direction,
                SpeechBubbleStyle = line.speechBubbleStyle,
                LocalizationKeys = [.. line.textKeys ?? []],
                trackingStepName = line.ftueStep,
            })),
        };
        // As the only step, the part is also the first one, so a tutorial that borrows from this
        // one gets the entire dialogue.
        return new() { Name = id, id = id, modals = [part] };
    }
}

/// <summary>The visuals of effects, and of abilities that belong to tiles or have no owner.</summary>
public sealed class KalnAbilityVisualBundleConfiguration : Asset
{
    public List<TriggeredEffectVisual?> TriggeredEffectVisualPrefabs = [];
    public List<TriggeredEffectAbilityVisual> TriggeredEffectAbilityVisualPrefabs = [];
    public List<TriggeredAbilityVisual> TileTriggeredAbilityTypeToAbilityVisualPrefabs = [];
    public List<TriggeredAbilityVisual> GlobalTriggeredAbilityTypeToAbilityVisualPrefabs = [];

    /// <summary>
    /// Returns the first visual whose own EffectType matches, or null. Entries that are null or
    /// lack a visual are logged and skipped, but only those before the match, since the search ends
    /// there.
    /// </summary>
    public ATriggeredEffectVisualsBase? TriggeredEffectVisualsPrefab(EffectType effectType)
    {
        foreach (var entry in TriggeredEffectVisualPrefabs)
        {
            if (entry?.EffectVisual is not { } visual) KalnViewLogger.Log("Null entry in TriggeredEffectVisualPrefabs", LogTopic.BattleVisuals, LogLevel.Warning);
            else if (visual.EffectType == effectType) return visual;
        }
        return null;
    }

    /// <summary>
    /// Compares the type stored in the entry, not one from the visual, so the result is also null
    /// if the matching entry has no visual.
    /// </summary>
    public APassiveAbilityVisualsBase? TriggeredEffectAbilityVisualsPrefab(EffectType effectType) =>
        TriggeredEffectAbilityVisualPrefabs.Find(entry => entry.EffectType == effectType)?.EffectAbilityVisual;
    public APassiveAbilityVisualsBase? TileTriggeredAbilityTypeToAbilityVisualPrefab(TriggeredAbilityType triggeredAbilityType) =>
        Find(TileTriggeredAbilityTypeToAbilityVisualPrefabs, triggeredAbilityType);
    public APassiveAbilityVisualsBase? GlobalTriggeredAbilityTypeToAbilityVisualPrefab(TriggeredAbilityType triggeredAbilityType) =>
        Find(GlobalTriggeredAbilityTypeToAbilityVisualPrefabs, triggeredAbilityType);

    /// <summary>
    /// The key is read from the visual itself, so each entry searched needs its Visual set. The
    /// first match counts, and no match gives null.
    /// </summary>
    private static APassiveAbilityVisualsBase? Find(List<TriggeredAbilityVisual> entries, TriggeredAbilityType type) =>
        entries.Find(entry => entry.Visual.PassiveAbilityType == type)?.Visual;

    public sealed class TriggeredEffectVisual
    {
        public ATriggeredEffectVisualsBase? EffectVisual;
    }

    /// <summary>
    /// Carries its key itself, whereas the other two kinds of entries take theirs from their
    /// visual.
    /// </summary>
    public sealed class TriggeredEffectAbilityVisual
    {
        public EffectType EffectType;
        public APassiveAbilityVisualsBase? EffectAbilityVisual;
    }

    public sealed class TriggeredAbilityVisual
    {
        public APassiveAbilityVisualsBase Visual = null!;
    }
}
