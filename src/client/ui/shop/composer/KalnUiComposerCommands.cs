using Engine;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>A command that puts a widget or picture of the game into a template.</summary>
/// <param name="parameter">The parameter of the command, in which the values of the product are filled in before it is used.</param>
public sealed record KalnUiComposerCommand(KalnUiComposerCommand.CommandType commandType, string? parameter) : IUiComposerCommand
{
    public enum CommandType
    {
        ClearLocator = 0,
        InstantiatePromotionalAsset = 1,
        InstantiateToolTip = 2,
        InstantiateBPRewardPreviewToolTip = 3,
        SetResourceTypeSprite = 4,
        InstantiateResourceTypeWidget = 5,
        InstantiateResourceWidget = 6,
        InstantiateTappableResourceWidget = 7,
        InstantiateRewardWidget = 8,
        InstantiateOfferVideo = 9,
        SetSprite = 10,
        InstantiateDisplayLocation = 11,
        InstantiateDisplayLocationSimple = 12,
        InstantiateChest = 13,
        Callback = 14,
    }
}

/// <summary>Reads no modifiers, as the game has none of its own.</summary>
public sealed class KalnSceneObjectModifierParser : ISceneObjectModifierParser
{
    public ISceneObjectModifier? TryParse(string name, string[] values, string valuesAsWritten, string entry) => null;
}

/// <summary>Runs the commands of one composition. Each has its own handler, as compositions can contain others with other owners and marked parts.</summary>
/// <param name="owner">The owner of the widgets that are taken from the pool.</param>
/// <param name="callbackHandler">Called on each tap with the text of a <see cref="KalnUiComposerCommand.CommandType.Callback"/>.</param>
public sealed class KalnUiComposerCommandHandler(KalnWidgets widgets, ILootProgression lootProgression, ComposeText compose, IWidgetOwner owner, Action<string>? callbackHandler)
    : AUiComposerCommandHandler<KalnUiComposerCommand>
{
    private const string Unparent = "unparent", Nothing = "null";

    internal UiComposer Composer { private get; set; } = null!;

    protected override void Apply(KalnUiComposerCommand command, Transform locator, IStringReplaceParameters? parameters, bool isReapplied, string target)
    {
        if (!isReapplied) Instantiate(command.commandType, command.parameter, locator, parameters, target);
    }

    public void Instantiate(KalnUiComposerCommand.CommandType commandType, string? parameter, Transform locator, IStringReplaceParameters? parameters, string target)
    {
        var text = compose(parameter, parameters);
        UiComposerCommandDebug.Tell($"{commandType} {target} {text} ({parameter})");
        switch (commandType)
        {
            case KalnUiComposerCommand.CommandType.ClearLocator: ClearLocator(text, locator); break;
            case KalnUiComposerCommand.CommandType.InstantiatePromotionalAsset:
                if (!string.Equals(text, Nothing, StringComparison.OrdinalIgnoreCase) && widgets.InstantiateNamedTemplate(text, locator) is { } made)
                    Composer.AddLocators(UiComposerLocatorsCollector.Collect(made.Transform));
                break;
            case KalnUiComposerCommand.CommandType.InstantiateToolTip: widgets.InstantiateToolTipWidget(text, locator); break;
            case KalnUiComposerCommand.CommandType.InstantiateBPRewardPreviewToolTip: widgets.InstantiateBattlePassDropTableInspectorWidget(locator); break;
            case KalnUiComposerCommand.CommandType.SetResourceTypeSprite: SetResourceTypeSprite(text, locator); break;
            case KalnUiComposerCommand.CommandType.InstantiateResourceTypeWidget:
                if (Named<ResourceType>(text) is { } type) widgets.InstantiateResourceTypeWidget(type, locator, owner);
                break;
            case KalnUiComposerCommand.CommandType.InstantiateResourceWidget: InstantiateResource(text, locator, isTappable: false); break;
            case KalnUiComposerCommand.CommandType.InstantiateTappableResourceWidget: InstantiateResource(text, locator, isTappable: true); break;
            case KalnUiComposerCommand.CommandType.InstantiateRewardWidget: widgets.InstantiateRewardWidget(text, locator, owner); break;
            case KalnUiComposerCommand.CommandType.InstantiateOfferVideo: widgets.InstantiateOfferVideo(text, locator); break;
            case KalnUiComposerCommand.CommandType.SetSprite: SetSprite(text, locator); break;
            case KalnUiComposerCommand.CommandType.InstantiateDisplayLocation: widgets.InstantiateDisplayLocation(text, locator, ignoreLayoutConfig: false, owner, []); break;
            case KalnUiComposerCommand.CommandType.InstantiateDisplayLocationSimple: widgets.InstantiateDisplayLocation(text, locator, ignoreLayoutConfig: true, owner, []); break;
            case KalnUiComposerCommand.CommandType.InstantiateChest: widgets.InstantiateChest(text, locator); break;
            case KalnUiComposerCommand.CommandType.Callback:
                if (callbackHandler != null && locator.Get<Button>() is { } button) button.Clicked.Add(() => callbackHandler(parameter ?? ""));
                break;
        }
    }

    /// <param name="parameter">With "unparent" the place is emptied at once; otherwise the old content stays until the end of the frame.</param>
    public void ClearLocator(string parameter, Transform locator)
    {
        // Only the children are removed: the next command fills the place itself.
        foreach (var child in locator) Composer.GetLocators().RemoveLocators(UiComposerLocatorsCollector.Collect(child));
        if (parameter == Unparent) locator.Clear();
        else
            foreach (var child in locator) EngineObject.Destroy(child.SceneObject);
    }

    private static void SetResourceTypeSprite(string text, Transform locator)
    {
        if (locator.Get<Image>() is not { } image) return;
        var type = Named<ResourceType>(text);
        locator.SceneObject.SetActive(type != null);
        if (type != null) (image.Sprite, image.Color) = RewardWidget.SignOf(type.Value);
    }

    private static void SetSprite(string text, Transform locator)
    {
        if (locator.Get<Image>() is not { } image) return;
        locator.SceneObject.SetActive(text != "");
        if (text == "") return;
        var sprite = KalnVisuals.FindSprite(text);
        if (sprite == null) ComposerLog.Warning($"Could not find sprite {text}");
        image.Sprite = sprite ?? KalnVisuals.GeneralUnknownSprite();
    }

    /// <param name="text">The category and id of a resource, or the name of a reward.</param>
    private void InstantiateResource(string text, Transform locator, bool isTappable)
    {
        var sign = text.IndexOf('_');
        if (sign > 0 && Named<ResourceCategory>(text[..sign]) is { } category) widgets.InstantiateResourceWidget(category, text[(sign + 1)..], locator, isTappable, owner);
        else if (lootProgression.CalculatePossibleReward(new PossibleRewardString(text)).Reward is { ResourceCategory: { } own, Id: { } id }) widgets.InstantiateResourceWidget(own, id, locator, isTappable, owner);
    }

    /// <summary>The enum value with this name; null for a number or an unknown name.</summary>
    private static T? Named<T>(string text) where T : struct, Enum => text.Length > 0 && !char.IsDigit(text[0]) && Enum.TryParse(text, out T value) ? value : null;
}
