using KalnBattle;
using KalnMeta;

namespace KalnClient;

// The places at which pages can be opened. A page supports a place by implementing IOpensAt for it.

/// <param name="PortalView">The index of the portal: the usual one first, then those of events.</param>
public sealed record ShopPlace(string? DisplayLocation = null, ShopProduct? Product = null, int PortalView = 0);

/// <summary>A hero in the collection.</summary>
public sealed record HeroPlace(string UnitId);

/// <param name="SortedModels">The heroes through which the player can go on the page.</param>
public sealed record HeroDetailsPlace(IReadOnlyList<IUnitModel> SortedModels, int ModelIndex);

public sealed record ElderShopPlace(int Tab, string? ProductId, string? DisplayLocation);
public sealed record GuildPlace(GuildScreenTabType Tab, string? ProductId, string? DisplayLocation);
public sealed record QuestPlace(IQuestModel? Quest);
public sealed record BattlePassPlace(bool FromMissions, IQuestModel? Quest);
public sealed record DoduvAdoPlace(string? EntryId, HeadlineDTO? Headline);

/// <param name="Battle">The battle to show; null for the next one.</param>
public sealed record CampaignPlace(CampaignType Type, string? CampaignId, CampaignAddress? Battle);

/// <summary>The ranking of the arena, of the guild's boss or of a hero release event.</summary>
public sealed record RankingPlace(bool ShowLeaderboard);

/// <summary>A track of the waves or of the treasure beach.</summary>
public sealed record TrackPlace(WhereToFindSource Source, int? TrackIndex);

public sealed record GuildWarPlace(bool GoToShop, string? ProductId, string? DisplayLocation, bool ComesFromBattle);
public sealed record CampaignEventPlace(CampaignEventBattleLocation? Location);
