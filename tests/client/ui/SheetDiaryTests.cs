using Engine;
using Engine.Views;

namespace KalnClient.Tests;

/// <summary>Parts that many pages share, in each state that the gallery has of them: what stands there, in which colours, and what moves.</summary>
public sealed class SheetDiaryTests
{
    private static readonly Diary _lines = new("client", "ui", "SheetDiary.txt");

    [Theory, InlineData("smallwidgets"), InlineData("rows"), InlineData("avatars"), InlineData("bars"), InlineData("uieffects"), InlineData("battlewords"), InlineData("livematch")]
    public void TheDiaryOfSheetsHolds(string name)
    {
        using Diary.StillClock clock = new();
        List<string?> faults = [];
        for (var (index, count) = (0, 1); index < count; index++)
        {
            using World world = new(new(540, 960));
            // Above a board, everything is where the camera puts it.
            if (name is not ("bars" or "battlewords")) Diary.Unroll();
            Terms.Start(Diary.Language);
            KalnCore.Seeds.Repeat(1);
            var body = (RectTransform)new SceneObject("Body", typeof(RectTransform), typeof(Canvas)).Transform;
            GallerySheet sheet = new(index, body.Stretch(24, 136, 24, 150));
            GalleryTests.New(name).Open(sheet);
            count = sheet.Count;
            var film = new Film().Watch(world, 1.5f).Tell();
            faults.Add(_lines.FindFaults($"{name} {index}", new Dictionary<string, List<string>>
            {
                ["reads"] = [.. Diary.Look().Select(it => it.Entry)], ["colours"] = [.. Diary.LookAtColours().Select(it => it.Entry)], ["moves"] = film,
            }.Where(it => it.Value.Count > 0).ToDictionary()));
        }
        Assert.True(faults.TrueForAll(it => it == null), string.Join('\n', faults.OfType<string>()));
    }
}
