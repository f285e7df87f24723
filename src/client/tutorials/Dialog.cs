using Engine;
using KalnClient.Boards;
using KalnMeta;

namespace KalnClient;

public enum TutorialConversationSource { FromScriptableObject = 0, FromOtherTutorial = 1 }

/// <summary>How the place of a step's part is given: by an element of the interface, wherever that is, or as a fixed place.</summary>
public enum TutorialPositionType { TutorialElement = 0, Hardcoded = 1 }

/// <summary>All that a step shows.</summary>
public sealed class Dialog
{
    /// <summary>The place of the text bubbles. If the step points at an element, they find their own place beside it, and this moves them from there.</summary>
    public Vector2 position, anchors = new(0.5f);

    /// <summary>Whether the player has to close the step before anything else.</summary>
    public bool closeButton;
    public List<DialogPart> parts = [];
    public List<Highlight> highlights = [];
    public List<TutorialArrow> arrows = [];
    public List<TutorialFinger> fingers = [];
    public Theme conversationTheme;
    public TutorialConversationSource conversationSource;
    public List<TutorialDialoguePartConfig> conversation = [];

    /// <summary>The id of the tutorial whose first step has the conversation; null for the step's own one.</summary>
    public string? conversationSourceTutorialId;
    private List<TutorialDialoguePartConfig>? _conversation;

    public bool HasValidConversation => GetConversation().Count > 0;
    public List<TutorialDialoguePartConfig> GetConversation() => _conversation ?? conversation;

    /// <summary>Replaces the conversation of the asset.</summary>
    public Dialog SetConversation(List<TutorialDialoguePartConfig>? conversation)
    {
        _conversation = conversation;
        return this;
    }
}

/// <summary>The text of one bubble.</summary>
public sealed class DialogPart
{
    /// <summary>A term, or a text that is the same in every language.</summary>
    public string text = "";

    /// <summary>Pictures beside the text, such as the speaker's face.</summary>
    public List<AssetReference<Sprite>> iconPrefabs = [];

    public string GetDialogText()
    {
        if (text.Length == 0) return "Text missing";
        if (!Terms.TryGet(text, out var words)) return text;
        // Parameters are replaced by current names, such as that of an event's hero.
        var replaced = HeroReleaseEventLocalizationParameterManager.ReplaceParametersManually(words);
        replaced = CampaignEventLocalizationParameterManager.ReplaceParametersManually(replaced);
        replaced = LegendaryEventLocalizationParameterManager.ReplaceParametersManually(replaced);
        replaced = SeasonalEventEventLocalizationParameterManager.ReplaceParametersManually(replaced);
        return UnitLocalizationParameterManager.ReplaceParametersManually(replaced) is { Length: > 0 } result ? result : text;
    }
}

/// <summary>A hole in the darkness, which highlights an element.</summary>
public sealed class Highlight
{
    public enum StartScale { None = 0, Small = 1, Medium = 2, Large = 3 }
    public enum Falloff { Normal = 0, Narrow = 1, Wide = 2, Narrower = 3, Narrowest = 4 }

    public TutorialPositionType PositionType = TutorialPositionType.Hardcoded;
    public Vector2 position;
    public TutorialType TutorialElement;
    public string? TutorialElementDynamicId;

    /// <summary>The distance from the middle of the element.</summary>
    public Vector2 PositionOffset;

    /// <summary>The size of the hole; zero for that of the element.</summary>
    public Vector2 size;
    public StartScale startScale;

    /// <summary>In degrees.</summary>
    public float rotation;
    public Falloff falloff;
    public Vector2 anchors = new(0.5f);

    /// <summary>How much smaller the part of the hole is that lets touches through.</summary>
    public Vector2 inputBlockerOffsetMin, inputBlockerOffsetMax;

    /// <summary>In seconds.</summary>
    public float appearDelay;
    public bool ignoreSafeCanvas;

    public Highlight Copy() => new()
    {
        falloff = falloff, PositionType = PositionType, position = position, TutorialElement = TutorialElement, TutorialElementDynamicId = TutorialElementDynamicId,
        PositionOffset = PositionOffset, size = size, startScale = startScale, rotation = rotation,
    };
}

/// <summary>An arrow that points at an element.</summary>
public sealed class TutorialArrow
{
    public enum Icon { Arrow = 0, Hand = 1, SmallArrow = 2 }

    public Icon icon;
    public TutorialPositionType PositionType = TutorialPositionType.Hardcoded;
    public Vector2 position;
    public TutorialType TutorialElement;
    public string? TutorialElementDynamicId;

    /// <summary>The distance from the middle of the element.</summary>
    public Vector2 PositionOffset;
    public Vector2 size = new(200), anchors = new(0.5f);

    /// <summary>Whether the arrow's place is measured from a highlight instead of the window.</summary>
    public bool anchorToHighlight;
    public int anchorHighlightIndex;

    /// <summary>In degrees.</summary>
    public float rotation;

    /// <summary>In seconds.</summary>
    public float appearDuration, appearDelay;

    /// <summary>Whether the arrow points from its own start to its place.</summary>
    public bool separateArrowStart;
    public Vector2 arrowStartPosition, arrowStartAnchor;

    /// <summary>The distance between the tip of the arrow and its place.</summary>
    public float offsetAlongAxis;
    public bool ignoreSafeCanvas, overwriteSorting;
    public int sortingLayerId, sortingOrder;
}

/// <summary>A finger that shows how to swipe, again and again. Times are in seconds.</summary>
public sealed class TutorialFinger
{
    public Vector2 startPosition, endPosition = new(100);
    public float animPauseDuration = 0.2f, animVisibleDuration = 0.6f, animFadeDuration = 0.1f, appearDelay;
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

    public bool IsIntercomSpeechBubble => SpeechBubbleStyle == TutorialSpeechBubbleStyle.Intercom;

    /// <summary>Returns the same line over an intercom, for a speaker who is not in the battle.</summary>
    public TutorialDialoguePartConfig FromAfar()
    {
        var line = (TutorialDialoguePartConfig)MemberwiseClone();
        line.SpeechBubbleStyle = TutorialSpeechBubbleStyle.Intercom;
        return line;
    }
}
