namespace KalnMeta;

/// <summary>What a server decides with. The game itself gets only what comes of it.</summary>
public class ServerContentDto
{
    /// <summary>What each merchant may have in stock.</summary>
    public Dictionary<string, List<MerchantPoolProductDto>> merchants = [];
    /// <summary>A week of rewards.</summary>
    public List<DailyLoginBonusRewardDto> dailyLoginBonus = [];
    /// <summary>By name.</summary>
    public Dictionary<string, LiveEventFamilyDto> liveEvents = [];
    /// <summary>Whoever plays beside the player where nobody else does.</summary>
    public List<MadeUpPlayerDto> players = [];
    /// <summary>Of the arena, the lowest first. Players begin in the second one.</summary>
    public List<PvpLeagueDto> leagues = [];
    /// <summary>In the order in which they come.</summary>
    public List<LetterDto> letters = [];
    public List<NewsPostDto> news = [];
    /// <summary>Those that players find. Others join and leave them as everywhere.</summary>
    public List<MadeUpGuildDto> guilds = [];
    /// <summary>What each member gets when the guild reaches a level.</summary>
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
    /// <summary>The hours between which it begins.</summary>
    public int from = 7;
    public int until = 24;
}

/// <summary>What members of guilds say. The lines are called "GuildTalk/NAME_0" and so on.</summary>
public class GuildTalkDto
{
    /// <summary>Lines of two members in turn, by name.</summary>
    public Dictionary<string, GuildChatDto> chats = [];
    /// <summary>Of these one is said when there is reason to. The player's name stands for {0}.</summary>
    public Dictionary<string, int> remarks = [];
    /// <summary>By remark, the words that it answers to.</summary>
    public Dictionary<string, List<string>> answers = [];
}

/// <summary>Members buy something now and then from which all have something.</summary>
public class GuildPurchasesDto
{
    /// <summary>The live event that brings what they buy, also to the player.</summary>
    public string offer = "";
    /// <summary>That somebody buys it, from 0 to 1.</summary>
    public double chancePerDay;
    /// <summary>After that many days nobody is told any more who has bought it.</summary>
    public int daysShown;
    /// <summary>What each member gets.</summary>
    public List<PossibleRewardString> rewards = [];
}

/// <summary>Comes to the player once. Its texts are named after it: "Letters/ID_title" and "Letters/ID_body".</summary>
public class LetterDto
{
    public string id = "";
    /// <summary>A sign, or a hero who writes.</summary>
    public string icon = "";
    /// <summary>A term.</summary>
    public string sender = "";
    /// <summary>Battles of the campaigns that have to be won first.</summary>
    public int battles;
    /// <summary>Days that have to pass after the player's first.</summary>
    public int days;
    /// <summary>Such as "gold:500"; none for a letter that only tells something.</summary>
    public List<PossibleRewardString>? rewards;
}

/// <summary>A post of the news. Its texts are named after it: "News/ID_title", "News/ID_description", and "News/ID_body", which is HTML.</summary>
public class NewsPostDto
{
    public string id = "";
    /// <summary>Nobody sees it earlier.</summary>
    public string date = "";
    /// <summary>Until this day the home screen announces it; none for a post that is only in the news.</summary>
    public string? headlineUntil;
    /// <summary>What the game draws for it, such as "hero:sarmaMarrec@epic".</summary>
    public string picture = "";
}

public class MadeUpPlayerDto
{
    public string name = "";
    public string avatar = "";
}

public class MerchantPoolProductDto
{
    /// <summary>One that needs no roll, such as "gold:500".</summary>
    public PossibleRewardString? reward;
    /// <summary>Instead of the reward.</summary>
    public ChestId? chestId;
    /// <summary>Without a price it is free.</summary>
    public ProductCostDto? cost;
    public int purchases = 1;
    public string? decorationText;
    /// <summary>One of those with the same name is always there.</summary>
    public string? place;
}
