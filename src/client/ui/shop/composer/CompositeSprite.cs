using Art;
using Engine;
using Engine.Views;
using KalnMeta;

namespace KalnClient;

/// <summary>A picture that consists of several layers.</summary>
public sealed class CompositeSprite : Behaviour
{
    public Image[] images = [];

    /// <param name="sprites">The pictures from the lowest layer up; null for an empty layer.</param>
    /// <param name="signColor">The colour of icons that have no colours of their own.</param>
    public void Init(IReadOnlyList<Sprite?> sprites, Color signColor)
    {
        foreach (var (i, image) in images.Index())
        {
            var sprite = sprites.ElementAtOrDefault(i);
            image.SceneObject.SetActive(sprite != null);
            (image.KeepAspect, image.RaycastTarget) = (true, false);
            if (sprite != null) (image.Sprite, image.Color) = (sprite, Theme.HasIcon(sprite.Name) && Theme.Icon(sprite.Name) == sprite ? signColor : Color.White);
        }
    }
}

// Pictures that the configuration composes
public sealed partial class KalnWidgets
{
    /// <summary>The places of the layers, from the lower left to the upper right corner, by the name of the composition.</summary>
    private static readonly Dictionary<string, Rect[]> _compositeSprites = new()
    {
        // The picture of an action, and that of the unit concerned.
        ["badge"] = [new(0, 0.16f, 0.84f, 0.84f), new(0.46f, 0, 0.54f, 0.54f)],
        ["pair"] = [new(0, 0.3f, 0.7f, 0.7f), new(0.3f, 0, 0.7f, 0.7f)],
        ["layers"] = [new(0, 0, 1, 1), new(0, 0, 1, 1), new(0, 0, 1, 1)],
    };

    private static readonly Rect[] _single = [new(0, 0, 1, 1)];

    /// <param name="listOfIds">The name of a picture, see <see cref="KalnVisuals.GetSpriteFromId"/>; or the name of a composition followed by those of its layers, separated by commas.</param>
    /// <param name="signColor">The colour of icons that have no colours of their own.</param>
    public static void InstantiateCompositeSprite(string? listOfIds, Transform locator, Color signColor)
    {
        if (string.IsNullOrEmpty(listOfIds))
        {
            ComposerLog.Error("Failed to instantiate composite sprite because id is null or empty.");
            return;
        }
        var ids = listOfIds.Split(',', StringSplitOptions.TrimEntries);
        if (ids.Length > 1)
        {
            if (_compositeSprites.TryGetValue(ids[0], out var layers)) Create(ids[0], layers).Init(KalnVisuals.GetSpritesFromString(ids, 1), signColor);
            else ComposerLog.Error($"The composite sprite template id is invalid: {ids[0]}, full id: {listOfIds}");
        }
        else
        {
            if (KalnVisuals.FindSprite(listOfIds) == null) ComposerLog.Error($"Could not find sprite {listOfIds} when instantiating Composite Sprite");
            Create(listOfIds, _single).Init([KalnVisuals.GetSpriteFromId(listOfIds)], signColor);
        }

        CompositeSprite Create(string name, Rect[] places)
        {
            var it = Shape.New<RectTransform>(name, "", locator).Stretch().SceneObject.Add<CompositeSprite>();
            it.images = Array.ConvertAll(places, place =>
            {
                var image = Shape.New<Image>("Layer", "icon", it).Stretch();
                (image.RectTransform.AnchorMin, image.RectTransform.AnchorMax) = (place.Min, place.Min + place.Size);
                return image;
            });
            return it;
        }
    }

    /// <summary>Shows the picture of a quest, or that of its first task when it has none.</summary>
    public static void ShowQuestIcon(IQuestModel quest, Image place, string signColor) => ShowQuestIcon(quest, place, Theme.Color(signColor));

    public static void ShowQuestIcon(IQuestModel quest, Image place, Color signColor)
    {
        var icon = quest.VisualId();
        ShowQuestIcon(icon != "" ? icon : quest.Tasks() is [var first, ..] ? $"quest_{first.TaskType()}" : "quest", place, signColor);
    }

    /// <summary>Replaces the previous picture.</summary>
    public static void ShowQuestIcon(string visualId, Image place, string signColor) => ShowQuestIcon(visualId, place, Theme.Color(signColor));

    private static void ShowQuestIcon(string visualId, Image place, Color signColor)
    {
        place.Enabled = false;
        place.Transform.Clear();
        InstantiateCompositeSprite(visualId, place.Transform, signColor);
    }
}
