namespace KalnClient;

/// <summary>The end of a won battle, and of a lost one.</summary>
sealed class BattleEndPage : GalleryPage
{
    public override string Name => "end";
    public override int Order => 61;

    public override void Open(GallerySheet sheet)
    {
        sheet.Ground();
        sheet.Count = 2;
        List<BattleEndScreen.UnitEndResult> heroes = [.. Enumerable.Range(0, 4).Select(i => new BattleEndScreen.UnitEndResult { UnitId = $"hero {i}", MaxHP = 100, RemainingHP = i == 2 || sheet.Index == 1 ? 0 : 90 - i * 25, IsDead = i == 2 || sheet.Index == 1 })];
        var screen = BattleEndScreen.Create();
        if (sheet.Index == 0) screen.ShowVictory(BattleEndScreen.GetStars(heroes), heroes, () => { }, () => { });
        else screen.ShowDefeat(heroes, () => { }, () => { });
    }
}
