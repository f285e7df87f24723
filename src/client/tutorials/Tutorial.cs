using Engine;

namespace KalnClient;

/// <summary>A script of steps that guides the player through a battle or a screen.</summary>
public sealed class Tutorial : Asset
{
    public string id = "";
    public TutorialTriggerType TriggerType;

    /// <summary>The tutorial after whose end this one starts, for a trigger of that kind.</summary>
    public string? TriggerData;
    public InitialScreen initialScreen;

    /// <summary>The step after which the tutorial counts as shown and is not repeated. Null if it counts from its start.</summary>
    public string? reachStepToCountAsSeen;

    /// <summary>Whether the player needs the tutorial to go on. If it is left, it starts again from its beginning until <see cref="reachStepToCountAsSeen"/> was reached.</summary>
    public bool comesBack;
    public SpecialBehaviour specialBehaviour;

    /// <summary>The value for <see cref="specialBehaviour"/>. Its meaning depends on the behaviour.</summary>
    public string specialBehaviourData = "";

    /// <summary>The steps, in the order in which they are shown.</summary>
    public List<TutorialPart> modals = [];
    public int MinimumAmountOfUpgradesNeeded, PowerLevelNeeded;
    public AllowedScreenWhenTappingGameModeButton ScreenToShowWhenTappingGameModeButton;
    private int _currentModal = -1;

    /// <summary>The tutorial that has shown the latest step. Each thread has its own, as several games can run in one process.</summary>
    [ThreadStatic] private static Tutorial? _currentTutorial;

    public bool TriggerTypeIsHardCoded => TriggerType == TutorialTriggerType.HardCoded;
    public bool NeedsMinimumAmountOfUpgrades => specialBehaviour is SpecialBehaviour.MinUpgradesUsed or SpecialBehaviour.HasUnappliedUpgrades;
    public bool NeedsToReachPowerLevel => specialBehaviour == SpecialBehaviour.ReachedPowerLevel;
    public bool DoesTappingGameModeButtonOpenSpecificScreen => specialBehaviour == SpecialBehaviour.TappingGameModeButtonOpensSpecificScreen;

    /// <summary>The index of the step that is shown now; -1 if none is, or one of another tutorial.</summary>
    public int HighlightTutorial => _currentTutorial == this ? _currentModal : -1;

    /// <summary>Returns all lines of the tutorial's conversations.</summary>
    public List<TutorialDialoguePartConfig> GetConversation() => [.. modals.SelectMany(it => it.dialog.GetConversation())];

    public bool DoesContainStep(string? stepName) => modals.Exists(part => part.name == stepName);

    public void SetCurrentModal(TutorialPart part)
    {
        foreach (var old in _currentTutorial?.modals ?? []) old.SetIsActive(false);
        _currentTutorial = this;
        _currentModal = modals.IndexOf(part);
        foreach (var own in modals) own.SetIsActive(own == part);
    }

    public sealed class TutorialPart
    {
        public const float INTENSITY_NORMAL = 0.66f, INTENSITY_STRONGER = 0.78f, INTENSITY_STRONGEST = 0.92f;

        public string name = "";
        private bool _isActive;

        /// <summary>Whether the step belongs to the time before units are deployed.</summary>
        public bool isBeforeDeploy;
        public DarkenIntensity DarkenIntensity;

        /// <summary>The delay before the step is shown, in fixed steps of the game's clock.</summary>
        public int delay;
        public bool blockInputDuringDelay = true;
        public List<TutorialAction>? beforeStart = [];
        public Dialog dialog = new();
        public Completion completion = new();

        /// <summary>Whether the step only proposes something. Touches beside its highlights work as usual, and end the tutorial for now.</summary>
        public bool isFree;

        /// <summary>Whether the step is about a passing moment of the battle. When that is over, a later step whose moment has come takes its place.</summary>
        public bool waitsForItsMoment;

        /// <summary>The name under which the end of the step is tracked; null to track nothing.</summary>
        public string? trackingStepName;

        /// <summary>Whether the step only warns of what it points at, so that any hero who is chosen ends it.</summary>
        internal bool IsWarning => completion.SelectUnit.Enable && waitsForItsMoment;

        internal bool IsActive => _isActive;
        public void SetIsActive(bool isActive) => _isActive = isActive;
        public int GetPriority() => 0;

        public float GetDarkenIntensity() => DarkenIntensity switch
        {
            DarkenIntensity.Stronger => INTENSITY_STRONGER,
            DarkenIntensity.Strongest => INTENSITY_STRONGEST,
            _ => INTENSITY_NORMAL,
        };
    }
}

public enum TutorialTriggerType { HardCoded = 0, FinishTutorial = 1 }
public enum InitialScreen { None = 0, Campaign = 1 }
public enum DarkenIntensity { Normal = 0, Stronger = 1, Strongest = 2 }
public enum AllowedScreenWhenTappingGameModeButton { Campaign = 0, Pvp = 1, GameMode = 2 }

/// <summary>Conditions for the start of a tutorial, and changes of the game during it.</summary>
public enum SpecialBehaviour
{
    None = 0,
    MinUpgradesUsed = 1,
    FirstTimeCrit = 3,
    FirstTimeBlock = 4,
    OnlyIfLessThan3Stars = 6,
    ForceCampaignScreen = 7,
    HasUnappliedUpgrades = 8,
    ReachedPowerLevel = 9,
    TappingGameModeButtonOpensSpecificScreen = 10,
    ForcePrecisionShotOnFirstTurn = 11,
    ForceRebuildingProtocols = 12,
    ForceCampaignScreenButTabUsesGamesModes = 13,
    HasUsedAbilitiesLessThanXTimes = 14,
    ShowPowerLevelSequence = 15,
    HasSummoningToken = 16,
}

/// <summary>Actions of the game when a step is shown.</summary>
public enum TutorialAction
{
    PrepareShopForTutorial = 0,
    PrepareHeroDetailsScreenForTutorialOBSOLETE = 1,
    PrepareHeroCollectionScreenForTutorial = 2,
    PrepareCampaignScreenForTutorial = 3,
    PrepareGuildBossScreenForTutorial = 4,
    ShowReferralInterstitial = 5,
    EnableScrollRects = 6,
    DisableScrollRects = 7,
    ForceButtonConfirmation = 8,
    ResetForceButtonConfirmation = 9,
    EnableGameBoardScroll = 10,
    EnableGamePauseMenu = 11,
    PrepareGameModesScreenForTutorial = 12,
    ResetForceSelectedUnit = 13,
    PreventTileInspection = 14,
    PrepareLegendaryEventScreenForTutorial = 15,
    PrepareSeasonalEventScreenForTutorial = 16,
    FinishPreDeployPhase = 17,
    HideConnectButton = 18,
}

/// <summary>The conditions that end a step. The first one that is met counts, of those that are enabled.</summary>
public sealed class Completion
{
    public ForcedActionCompletion ForcedAction = new();
    public SelectUnitCompletion SelectUnit = new(), AttackUnit = new();
    public PressButtonCompletion PressButton = new();
    public GuiEventCompletion GuiEvent = new();
    public List<EnabledGuiEventCompletion>? GuiEvents = [];
    public NumberOfTurnStartsCompletion NrOfTurnStarts = new();
    public FinishBattleCompletion FinishBattle = new();

    public IEnumerable<GuiEventCompletion> GetEnabledGuiEvents()
    {
        if (GuiEvent.Enable) yield return GuiEvent;
        foreach (var entry in GuiEvents ?? [])
            if (entry.IsEnabled()) yield return entry;
    }

    /// <summary>The only move that is allowed.</summary>
    public sealed class ForcedActionCompletion
    {
        /// <summary>Stands for all four numbers if every action ends the step and none is forbidden.</summary>
        public const int Any = -1;

        public bool Enable;
        public int FromCol, FromRow, ToCol, ToRow;

        internal bool IsAny => (FromCol, FromRow, ToCol, ToRow) == (Any, Any, Any, Any);

        public bool Allows(int fromCol, int fromRow, int toCol, int toRow) => IsAny || (FromCol, FromRow, ToCol, ToRow) == (fromCol, fromRow, toCol, toRow);
    }

    public sealed class SelectUnitCompletion { public bool Enable; }

    public sealed class PressButtonCompletion
    {
        public bool Enable;

        /// <summary>A description for readers of the file.</summary>
        public string? ButtonName;
        public TutorialType TypeId;

        /// <summary>Null for all buttons of the type.</summary>
        public string? DynamicId;

        public bool IsMetBy(TutorialElement? element) => element != null && element.TypeId == TypeId && (string.IsNullOrEmpty(DynamicId) || element.DynamicId == DynamicId);
    }

    public class GuiEventCompletion
    {
        public bool Enable;
        public GuiId GuiId;

        /// <summary>"" for every event of the screen.</summary>
        public string GuiElementId = "";
        public ActionTypeId ActionType;

        protected virtual bool AlwaysEnabled => false;
        public bool IsEnabled() => AlwaysEnabled || Enable;

        public bool IsMetBy(GuiId guiId, string? elementId, ActionTypeId actionType) =>
            GuiId == guiId && ActionType == actionType && (string.IsNullOrWhiteSpace(GuiElementId) || GuiElementId == elementId);
    }

    public sealed class EnabledGuiEventCompletion : GuiEventCompletion
    {
        protected override bool AlwaysEnabled => true;
    }

    public sealed class NumberOfTurnStartsCompletion
    {
        public bool Enable;
        public int TurnStarts;
    }

    public sealed class FinishBattleCompletion { public bool Enable; }
}
