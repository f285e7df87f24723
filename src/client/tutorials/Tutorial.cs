using Engine;
using KalnMeta;

namespace KalnClient;

/// <summary>A script of steps that guides the player.</summary>
public sealed class Tutorial : Asset
{
    public string id = "";
    public SpecialBehaviour specialBehaviour;

    /// <summary>What it means depends on the behaviour.</summary>
    public string specialBehaviourData = "";

    /// <summary>The steps, in the order in which they are shown.</summary>
    public List<TutorialPart> modals = [];

    public sealed class TutorialPart
    {
        public string name = "";

        /// <summary>Belongs to the time before units are deployed.</summary>
        public bool isBeforeDeploy;
        public List<TutorialAction> beforeStart = [];
        public Dialog? dialog;
        public Completion completion = new();
    }
}

/// <summary>When a tutorial starts, and what it changes about the game.</summary>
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
}

/// <summary>What happens when a step is shown.</summary>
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

public enum TutorialConversationSource { FromDataAsset = 0, FromOtherTutorial = 1 }

/// <summary>What a step shows.</summary>
public sealed class Dialog
{
    public TutorialConversationSource conversationSource;
    public List<TutorialDialoguePartConfig> conversation = [];

    /// <summary>The tutorial whose first step has the conversation, when it comes from another one.</summary>
    public string conversationSourceTutorialId = "";
    private List<TutorialDialoguePartConfig>? _conversation;

    public List<TutorialDialoguePartConfig> GetConversation() => _conversation ?? conversation;

    /// <summary>In place of the one that belongs to the asset.</summary>
    public Dialog SetConversation(List<TutorialDialoguePartConfig> conversation)
    {
        _conversation = conversation;
        return this;
    }
}

/// <summary>One line of a conversation.</summary>
public sealed class TutorialDialoguePartConfig
{
    public string? NameLocalizationKey, AssetName, BackgroundAssetName;
    public TutorialCharacterPosition Position;
    public TutorialCharacterViewingDirection ViewingDirection;
    public TutorialSpeechBubbleStyle SpeechBubbleStyle;
    public string[] LocalizationKeys = [];
    public string? trackingStepName;
}

/// <summary>What ends a step; nothing does unless it is enabled.</summary>
public sealed class Completion
{
    public ForcedActionCompletion ForcedAction = new();
    public SelectUnitCompletion SelectUnit = new(), AttackUnit = new();
    public PressButtonCompletion PressButton = new();
    public GuiEventCompletion GuiEvent = new();
    public NumberOfTurnStartsCompletion NrOfTurnStarts = new();
    public FinishBattleCompletion FinishBattle = new();

    public sealed class ForcedActionCompletion
    {
        public bool Enable;
        public int FromCol, FromRow, ToCol, ToRow;
    }

    public sealed class SelectUnitCompletion { public bool Enable; }
    public sealed class PressButtonCompletion { public bool Enable; }
    public class GuiEventCompletion { public bool Enable; }

    public sealed class NumberOfTurnStartsCompletion
    {
        public bool Enable;
        public int TurnStarts;
    }

    public sealed class FinishBattleCompletion { public bool Enable; }
}
