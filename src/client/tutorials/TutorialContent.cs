using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace KalnClient;

/// <summary>Makes tutorials from the files in content/tutorials. All fields of <see cref="Tutorial"/> can be given by their names. There are short forms for most steps:</summary>
/// <remarks>"speaker" of a tutorial is the unit whose face stands beside its text, and "battle" marks one that leaves the board free. A step of its "steps" has "say" (the text in its bubble) or "talk" (the speaker's words before a dark screen), "at" (the element that it points at: a <see cref="TutorialType"/>, and after a colon its id), "light" (another element that is not darkened) and "until" (the end of the step: "press" that button, "select" a unit, "act" in any way, "look" at a tile or "meet" an enemy (or act), "ok" in the bubble, or a number of turns); "forced" keeps touches inside the light until then. In battles a step also ends when its moment is over and that of a later one has come.</remarks>
public static class TutorialContent
{
    private static readonly JsonSerializer _serializer = JsonSerializer.Create(new() { Converters = { new VectorConverter() }, MissingMemberHandling = MissingMemberHandling.Error });

    public static List<Tutorial> Read(JObject tutorials) => [.. tutorials.Properties().Select(it => Read(it.Name, (JObject)it.Value))];

    private static Tutorial Read(string id, JObject written)
    {
        written = (JObject)written.DeepClone();
        var (speaker, isBattle) = (Take<string>(written, "speaker"), Take<bool>(written, "battle"));
        var steps = Take<JArray>(written, "steps") ?? [];
        var tutorial = written.ToObject<Tutorial>(_serializer)!;
        (tutorial.Name, tutorial.id) = (id, id);
        tutorial.modals.AddRange(steps.Select((step, i) => ReadStep((JObject)step, i, speaker, isBattle)));
        return tutorial;
    }

    private static Tutorial.TutorialPart ReadStep(JObject written, int index, string? speaker, bool isBattle)
    {
        var (say, talk, at, until) = (Take<string>(written, "say"), Take<JArray>(written, "talk"), Take<string>(written, "at"), Take<string>(written, "until"));
        var isForced = Take<bool>(written, "forced");
        var light = Take<TutorialType[]>(written, "light") ?? [];
        var part = written.ToObject<Tutorial.TutorialPart>(_serializer)!;
        if (part.name.Length == 0) part.name = $"{index + 1}";
        var (dialog, completion) = (part.dialog, part.completion);
        // Unless the step is forced, the player may do something else.
        (part.isFree, part.waitsForItsMoment) = (!isForced, isBattle);
        if (say != null) dialog.parts.Add(new() { text = say, iconPrefabs = speaker == null ? [] : [new() { guid = "portrait:" + speaker }] });
        if (talk != null) dialog.conversation =
            [new() { NameLocalizationKey = $"Units/{speaker}_Name", AssetName = speaker, Position = KalnMeta.TutorialCharacterPosition.BottomLeft, LocalizationKeys = talk.ToObject<string[]>()! }];
        if (isBattle)
        {
            // The board can be moved, and the pause menu can be opened.
            part.beforeStart = [KalnClient.TutorialAction.EnableGameBoardScroll, KalnClient.TutorialAction.EnableGamePauseMenu, .. part.beforeStart ?? []];
        }
        if (at != null)
        {
            var colon = at.IndexOf(':');
            var (type, which) = (Enum.Parse<TutorialType>(colon < 0 ? at : at[..colon]), colon < 0 ? null : at[(colon + 1)..]);
            dialog.arrows.Add(new() { PositionType = TutorialPositionType.TutorialElement, TutorialElement = type, TutorialElementDynamicId = which, appearDuration = 0.3f });
            if (!isBattle) dialog.highlights.Add(new() { PositionType = TutorialPositionType.TutorialElement, TutorialElement = type, TutorialElementDynamicId = which, falloff = Highlight.Falloff.Narrower,
                startScale = Highlight.StartScale.Medium });
            (completion.PressButton.TypeId, completion.PressButton.DynamicId) = (BoardMoments.ControlOf(type), which ?? (type == TutorialType.AbilityToChoose ? AbilitySelectionHudImage.IdForTutorial : null));
        }
        foreach (var type in light) dialog.highlights.Add(new() { PositionType = TutorialPositionType.TutorialElement, TutorialElement = type, falloff = Highlight.Falloff.Narrower });
        switch (until)
        {
            case null: break;
            case "press": completion.PressButton.Enable = true; break;
            case "select": completion.SelectUnit.Enable = true; break;
            case "look":
                completion.GuiEvent = new() { Enable = true, GuiId = GuiId.InfoBarHud, GuiElementId = nameof(KalnTileInfoBarHud), ActionType = ActionTypeId.GuiIsShown };
                completion.ForcedAction = AnyAction();
                break;
            case "meet":
                completion.GuiEvent = new() { Enable = true, GuiId = GuiId.InfoBarHud, GuiElementId = nameof(KalnUnitInfoBarHud), ActionType = ActionTypeId.GuiIsShown };
                completion.ForcedAction = AnyAction();
                break;
            case "ok": dialog.closeButton = true; break;
            case "act":
                completion.ForcedAction = AnyAction();
                break;
            default: completion.NrOfTurnStarts = new() { Enable = true, TurnStarts = int.Parse(until) }; break;
        }
        return part;
    }

    private static Completion.ForcedActionCompletion AnyAction()
    {
        const int any = Completion.ForcedActionCompletion.Any;
        return new() { Enable = true, FromCol = any, FromRow = any, ToCol = any, ToRow = any };
    }

    private static T? Take<T>(JObject from, string name)
    {
        var value = from[name];
        from.Remove(name);
        return value == null ? default : value.ToObject<T>();
    }

    /// <summary>Reads a vector from a list of two numbers.</summary>
    private sealed class VectorConverter : JsonConverter<Vector2>
    {
        public override Vector2 ReadJson(JsonReader reader, Type objectType, Vector2 existingValue, bool hasExistingValue, JsonSerializer serializer) =>
            JArray.Load(reader).ToObject<float[]>() is [var x, var y] ? new(x, y) : throw new JsonSerializationException("a place has two numbers");
        public override void WriteJson(JsonWriter writer, Vector2 value, JsonSerializer serializer) => throw new NotSupportedException();
    }
}
