namespace KalnMeta;

/// <summary>The data with which the built-in server makes its decisions. The game only gets the results.</summary>
public class ServerContentDto
{
    /// <summary>The products that each merchant may have in stock.</summary>
    public Dictionary<string, List<MerchantPoolProductDto>> merchants = [];
    /// <summary>The daily rewards of a week.</summary>
    public List<DailyLoginBonusRewardDto> dailyLoginBonus = [];
    /// <summary>Live events by name.</summary>
    public Dictionary<string, LiveEventFamilyDto> liveEvents = [];
    /// <summary>Made-up players who take part where there is no real server.</summary>
    public List<MadeUpPlayerDto> players = [];
    /// <summary>The leagues of the arena, the lowest first. Players begin in the second one.</summary>
    public List<PvpLeagueDto> leagues = [];
    /// <summary>Letters to the player, in the order in which they come.</summary>
    public List<LetterDto> letters = [];
    public List<NewsPostDto> news = [];
    /// <summary>Made-up guilds that players can find. Their members change as in real ones.</summary>
    public List<MadeUpGuildDto> guilds = [];
    /// <summary>The rewards for each member when the guild reaches a level.</summary>
    public List<PossibleRewardString> guildLevelRewards = [];
    public GuildTalkDto guildTalk = new();
    public GuildPurchasesDto guildPurchases = new();
    public GuildWarGroundDto guildWar = new();
}

public class MadeUpGuildDto
{
    public string id = "";
    public string name = "";
    public string tag = "";
    public string description = "";
    public string emblem = "";
    public string country = "";
    public int level = 1;
    public int members;
    public GuildJoinType joinType;
    public int minLevel = 1;
}

public class GuildChatDto
{
    public int lines;
    /// <summary>The hours of the day between which the event can begin.</summary>
    public int from = 7;
    public int until = 24;
}

/// <summary>What made-up members of guilds say. The texts have the terms "GuildTalk/NAME_0" and so on.</summary>
public class GuildTalkDto
{
    /// <summary>Short talks by name, in which two members speak in turn.</summary>
    public Dictionary<string, GuildChatDto> chats = [];
    /// <summary>Remarks for certain occasions by name, with the number of their variants. {0} stands for the player's name.</summary>
    public Dictionary<string, int> remarks = [];
    /// <summary>For each remark the words of the player that it answers.</summary>
    public Dictionary<string, List<string>> answers = [];
}

/// <summary>Purchases by which a made-up member gives something to the whole guild.</summary>
public class GuildPurchasesDto
{
    /// <summary>The live event with the offer that members buy. The player can buy it too.</summary>
    public string offer = "";
    /// <summary>The chance that some member buys it on a day, from 0 to 1.</summary>
    public double chancePerDay;
    /// <summary>For how many days the buyer's name is shown.</summary>
    public int daysShown;
    /// <summary>The rewards for each member.</summary>
    public List<PossibleRewardString> rewards = [];
}

/// <summary>A letter that each player gets once. Its texts are "Letters/ID_title" and "Letters/ID_body".</summary>
public class LetterDto
{
    public string id = "";
    /// <summary>An icon, or the id of the hero who writes.</summary>
    public string icon = "";
    /// <summary>The term of the sender's name.</summary>
    public string sender = "";
    /// <summary>How many campaign battles the player has to win before it comes.</summary>
    public int battles;
    /// <summary>How many days after the player's first one it comes.</summary>
    public int days;
    /// <summary>Rewards such as "gold:500"; null for a letter without any.</summary>
    public List<PossibleRewardString>? rewards;
}

/// <summary>A post of the news. Its texts are "News/ID_title", "News/ID_description" and "News/ID_body", which is HTML.</summary>
public class NewsPostDto
{
    public string id = "";
    /// <summary>The day on which the post appears.</summary>
    public string date = "";
    /// <summary>The last day on which the home screen announces the post; null for a post that is not announced.</summary>
    public string? headlineUntil;
    /// <summary>The picture, such as "hero:sarmaMarrec@epic".</summary>
    public string picture = "";
}

public class MadeUpPlayerDto
{
    public string name = "";
    public string avatar = "";
}

public class MerchantPoolProductDto
{
    /// <summary>A reward that is not drawn by chance, such as "gold:500".</summary>
    public PossibleRewardString? reward;
    /// <summary>A chest in place of the reward.</summary>
    public ChestId? chestId;
    /// <summary>The price; null for free goods.</summary>
    public ProductCostDto? cost;
    public int purchases = 1;
    public string? decorationText;
    /// <summary>The name of a place in the stock. One of the products with the same name is always there.</summary>
    public string? place;
}
