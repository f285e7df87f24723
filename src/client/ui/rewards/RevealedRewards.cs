using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Below a reveal: what has come so far, and how many are still to come.</summary>
internal sealed class RevealedRewards : Behaviour
{
    /// <summary>More than that are only counted.</summary>
    public const int Most = 10;

    private const int MostInRow = 5;
    private const float TileWidth = 176, TileHeight = 184, SmallTileHeight = 136;

    private IWidgetOwner _owner = null!;

    /// <param name="owner">Gives the tiles back before each reveal.</param>
    public static RevealedRewards Create(EngineObject parent, IWidgetOwner owner)
    {
        var it = Shape.New<RectTransform>("Below", "", parent).SceneObject.Add<RevealedRewards>();
        it._owner = owner;
        return it;
    }

    public void Clear()
    {
        foreach (var old in RectTransform.Cast<Transform>().ToArray()) Destroy(old.SceneObject);
    }

    /// <param name="current">The one that is seen large.</param>
    /// <param name="rarityOf">What the box of each has promised, in place of its own rarity.</param>
    public void Show(IReadOnlyList<LootReward> rewards, int current, Func<int, Rarity?>? rarityOf = null)
    {
        Clear();
        var count = rewards.Count;
        if (count is > Most or 1) return;
        var (rows, height) = ((count + MostInRow - 1) / MostInRow, count > MostInRow ? SmallTileHeight : TileHeight);
        for (var i = 0; i < count; i++)
        {
            var inRow = Math.Min(MostInRow, count - i / MostInRow * MostInRow);
            var (x, y) = ((i % MostInRow - (inRow - 1) / 2f) * (TileWidth + 20), (rows - 1 - i / MostInRow) * (height + 16));
            var place = Slot("Place", this, Align.LowerCenter, x, y, TileWidth, height);
            if (i > current)
            {
                Sign("help", "muted", Shape.New<Image>("Slot", "slot", place).Stretch(), Align.MiddleCenter, 0, 0, height * 0.5f);
                continue;
            }
            var tile = _owner.WidgetPool!.GetTrackedInstance((Component)_owner, _owner.GuiId, _owner.WidgetPool.GetTemplate<RewardWidget>(TileWidth, height), place);
            tile.Size(TileWidth, height).Show(rewards[i], new() { Rarity = rarityOf?.Invoke(i) });
            if (i == current) Shape.New<Image>("Now", "frame.highlight", place).Stretch(-6, -6, -6, -6).RaycastTarget = false;
        }
    }
}
