using Engine;
using KalnClient.Boards;
using KalnMeta;

namespace KalnClient;

public enum TutorialConversationSource { FromScriptableObject = 0, FromOtherTutorial = 1 }

/// <summary>Where something of a step stands: on a widget, wherever that is, or at a fixed place.</summary>
public enum TutorialPositionType { TutorialElement = 0, Hardcoded = 1 }

/// <summary>What a step shows.</summary>
public sealed class Dialog
{
    /// <summary>Of the text bubbles. Beside something that the step points at they find their own place, and this moves them from there.</summary>
    public Vector2 position, anchors = new(0.5f);

    /// <summary>The player closes the step, and can do nothing else before.</summary>
    public bool closeButton;
    public List<DialogPart> parts = [];
    public List<Highlight> highlights = [];
    public List<TutorialArrow> arrows = [];
    public List<TutorialFinger> fingers = [];
    public Theme conversationTheme;
    public TutorialConversationSource conversationSource;
    public List<TutorialDialoguePartConfig> conversation = [];

    /// <summary>The tutorial whose first step has the conversation, when it comes from another one.</summary>
    public string? conversationSourceTutorialId;
    private List<TutorialDialoguePartConfig>? _conversation;

    public bool HasValidConversation => GetConversation().Count > 0;
    public List<TutorialDialoguePartConfig> GetConversation() => _conversation ?? conversation;

    /// <summary>In place of the one that belongs to the asset.</summary>
    public Dialog SetConversation(List<TutorialDialoguePartConfig>? conversation)
    {
        _conversation = conversation;
        return this;
    }
}

/// <summary>One text bubble.</summary>
public sealed class DialogPart
{
    /// <summary>A term, or words that are the same in every language.</summary>
    public string text = "";

    /// <summary>Pictures beside the text, such as the face of whoever speaks.</summary>
    public List<AssetReference<Sprite>> iconPrefabs = [];

    public string GetDialogText()
    {
        if (text.Length == 0) return "Text missing";
        if (!Terms.TryGet(text, out var words)) return text;
        // Names of what runs now, such as the hero of an event.
        var replaced = HeroReleaseEventLocalizationParameterManager.ReplaceParametersManually(words);
        replaced = CampaignEventLocalizationParameterManager.ReplaceParametersManually(replaced);
        replaced = LegendaryEventLocalizationParameterManager.ReplaceParametersManually(replaced);
        replaced = SeasonalEventEventLocalizationParameterManager.ReplaceParametersManually(replaced);
        return UnitLocalizationParameterManager.ReplaceParametersManually(replaced) is { Length: > 0 } result ? result : text;
    }
}

/// <summary>A hole in the darkness around it.</summary>
public sealed class Highlight
{
    public enum StartScale { None = 0, Small = 1, Medium = 2, Large = 3 }
    public enum Falloff { Normal = 0, Narrow = 1, Wide = 2, Narrower = 3, Narrowest = 4 }

    public TutorialPositionType PositionType = TutorialPositionType.Hardcoded;
    public Vector2 position;
    public TutorialType TutorialElement;
    public string? TutorialElementDynamicId;

    /// <summary>Added to the place of the widget.</summary>
    public Vector2 PositionOffset;

    /// <summary>None takes that of the widget.</summary>
    public Vector2 size;
    public StartScale startScale;

    /// <summary>In degrees.</summary>
    public float rotation;
    public Falloff falloff;
    public Vector2 anchors = new(0.5f);

    /// <summary>How much less of the hole can be touched.</summary>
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

/// <summary>Points at something.</summary>
public sealed class TutorialArrow
{
    public enum Icon { Arrow = 0, Hand = 1, SmallArrow = 2 }

    public Icon icon;
    public TutorialPositionType PositionType = TutorialPositionType.Hardcoded;
    public Vector2 position;
    public TutorialType TutorialElement;
    public string? TutorialElementDynamicId;

    /// <summary>Added to the place of the widget.</summary>
    public Vector2 PositionOffset;
    public Vector2 size = new(200), anchors = new(0.5f);

    /// <summary>Hangs on one of the holes in place of the window.</summary>
    public bool anchorToHighlight;
    public int anchorHighlightIndex;

    /// <summary>In degrees.</summary>
    public float rotation;

    /// <summary>In seconds.</summary>
    public float appearDuration, appearDelay;

    /// <summary>It points from there to its place.</summary>
    public bool separateArrowStart;
    public Vector2 arrowStartPosition, arrowStartAnchor;

    /// <summary>How far from its place it ends.</summary>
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

    /// <summary>The same words of somebody who is not there.</summary>
    public TutorialDialoguePartConfig FromAfar()
    {
        var line = (TutorialDialoguePartConfig)MemberwiseClone();
        line.SpeechBubbleStyle = TutorialSpeechBubbleStyle.Intercom;
        return line;
    }
}
