using Engine;
using KalnClient;
using KalnMeta;

namespace Kaln.Shipped.Tests;

public sealed class QuestPageTests : IDisposable
{
    private readonly World _world = new(new(540, 960));

    public void Dispose() => _world.Dispose();

    /// <summary>The words belong to the kind of task, the values to each quest.</summary>
    [Fact]
    public void NoTaskLeavesOutAValueThatItsWordsName()
    {
        ContentTexts.Start(Folders.Content);
        var content = GameContent.Load(Folders.Content);
        var label = new SceneObject("Text", typeof(RectTransform)).Add<TextLabel>().SceneObject.Add<Localize>();
        List<string> gaps = [];
        foreach (var quest in content.Config.quests.groups!.Concat(content.Global.guild.quests!.groups!).SelectMany(group => group.Value.quests))
        {
            foreach (var task in quest.tasks)
            {
                label.Get<TermParameters>()?.Clear();
                KalnLocalization.Ui.QuestScreen_QuestLocalization(label, 0, task.target, task.locaKey!, task.taskParameters);
                if (label.Label.Text.Contains("{[")) gaps.Add($"{quest.name}: {label.Label.Text}");
            }
        }
        Assert.Empty(gaps);
    }

    /// <summary>Whoever reads what to do and not where gives up. Campaigns that are won and heroes who come later have no place yet, or none any more.</summary>
    [Fact]
    public void EachTaskLeadsSomewhereThatIsOpen()
    {
        var menus = new KalnHomePage().Begin("Rich");
        var content = GameContent.Load(Folders.Content);
        var nowhere =
            from quest in content.Config.quests.groups!.Concat(content.Global.guild.quests!.groups!).SelectMany(it => it.Value.quests)
            from task in quest.tasks
            let type = Enum.Parse<QuestTaskType>(task.name!)
            where type is not (QuestTaskType.BeatLevelOfCampaign or QuestTaskType.UnlockUnit)
            let places = menus.GetPlacesOf(new(0, task.target, task.locaKey!, type, task.taskParameters, null))
            where places.FirstOrDefault()?.IsUnlocked(menus.Player.FeatureUnlocker) != true
            select $"{quest.name} {type}";
        Assert.Empty(nowhere);
    }
}
