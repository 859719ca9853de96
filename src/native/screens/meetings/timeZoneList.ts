import {deviceZone, isKnownZone} from '@/lib/timeZones';

export interface TimeZone {
  timezonename: string;
  /** A city in the zone, such as "Paris". */
  name: string;
}

// The time zones of each region. The list is needed because JavaScript can't list the zones on phones.
const ZONES: Record<string, string> = {
  Africa:
    'Abidjan Accra Addis_Ababa Algiers Asmara Bamako Bangui Banjul Bissau Blantyre Brazzaville Bujumbura ' +
    'Cairo Casablanca Ceuta Conakry Dakar Dar_es_Salaam Djibouti Douala El_Aaiun Freetown Gaborone Harare ' +
    'Johannesburg Juba Kampala Khartoum Kigali Kinshasa Lagos Libreville Lome Luanda Lubumbashi Lusaka ' +
    'Malabo Maputo Maseru Mbabane Mogadishu Monrovia Nairobi Ndjamena Niamey Nouakchott Ouagadougou ' +
    'Porto-Novo Sao_Tome Tripoli Tunis Windhoek',
  America:
    'Adak Anchorage Anguilla Antigua Araguaina Argentina/Buenos_Aires Argentina/Catamarca ' +
    'Argentina/Cordoba Argentina/Jujuy Argentina/La_Rioja Argentina/Mendoza Argentina/Rio_Gallegos ' +
    'Argentina/Salta Argentina/San_Juan Argentina/San_Luis Argentina/Tucuman Argentina/Ushuaia Aruba ' +
    'Asuncion Atikokan Bahia Bahia_Banderas Barbados Belem Belize Blanc-Sablon Boa_Vista Bogota Boise ' +
    'Cambridge_Bay Campo_Grande Cancun Caracas Cayenne Cayman Chicago Chihuahua Ciudad_Juarez Costa_Rica ' +
    'Coyhaique Creston Cuiaba Curacao Danmarkshavn Dawson Dawson_Creek Denver Detroit Dominica Edmonton ' +
    'Eirunepe El_Salvador Fort_Nelson Fortaleza Glace_Bay Goose_Bay Grand_Turk Grenada Guadeloupe ' +
    'Guatemala Guayaquil Guyana Halifax Havana Hermosillo Indiana/Indianapolis Indiana/Knox ' +
    'Indiana/Marengo Indiana/Petersburg Indiana/Tell_City Indiana/Vevay Indiana/Vincennes Indiana/Winamac ' +
    'Inuvik Iqaluit Jamaica Juneau Kentucky/Louisville Kentucky/Monticello Kralendijk La_Paz Lima ' +
    'Los_Angeles Lower_Princes Maceio Managua Manaus Marigot Martinique Matamoros Mazatlan Menominee ' +
    'Merida Metlakatla Mexico_City Miquelon Moncton Monterrey Montevideo Montserrat Nassau New_York Nome ' +
    'Noronha North_Dakota/Beulah North_Dakota/Center North_Dakota/New_Salem Nuuk Ojinaga Panama ' +
    'Paramaribo Phoenix Port-au-Prince Port_of_Spain Porto_Velho Puerto_Rico Punta_Arenas Rankin_Inlet ' +
    'Recife Regina Resolute Rio_Branco Santarem Santiago Santo_Domingo Sao_Paulo Scoresbysund Sitka ' +
    'St_Barthelemy St_Johns St_Kitts St_Lucia St_Thomas St_Vincent Swift_Current Tegucigalpa Thule ' +
    'Tijuana Toronto Tortola Vancouver Whitehorse Winnipeg Yakutat',
  Antarctica: 'Casey Davis DumontDUrville Macquarie Mawson McMurdo Palmer Rothera Syowa Troll Vostok',
  Arctic: 'Longyearbyen',
  Asia:
    'Aden Almaty Amman Anadyr Aqtau Aqtobe Ashgabat Atyrau Baghdad Bahrain Baku Bangkok Barnaul Beirut ' +
    'Bishkek Brunei Chita Colombo Damascus Dhaka Dili Dubai Dushanbe Famagusta Gaza Hebron Ho_Chi_Minh ' +
    'Hong_Kong Hovd Irkutsk Jakarta Jayapura Jerusalem Kabul Kamchatka Karachi Kathmandu Khandyga Kolkata ' +
    'Krasnoyarsk Kuala_Lumpur Kuching Kuwait Macau Magadan Makassar Manila Muscat Nicosia Novokuznetsk ' +
    'Novosibirsk Omsk Oral Phnom_Penh Pontianak Pyongyang Qatar Qostanay Qyzylorda Riyadh Sakhalin ' +
    'Samarkand Seoul Shanghai Singapore Srednekolymsk Taipei Tashkent Tbilisi Tehran Thimphu Tokyo Tomsk ' +
    'Ulaanbaatar Urumqi Ust-Nera Vientiane Vladivostok Yakutsk Yangon Yekaterinburg Yerevan',
  Atlantic: 'Azores Bermuda Canary Cape_Verde Faroe Madeira Reykjavik South_Georgia St_Helena Stanley',
  Australia: 'Adelaide Brisbane Broken_Hill Darwin Eucla Hobart Lindeman Lord_Howe Melbourne Perth Sydney',
  Europe:
    'Amsterdam Andorra Astrakhan Athens Belgrade Berlin Bratislava Brussels Bucharest Budapest Busingen ' +
    'Chisinau Copenhagen Dublin Gibraltar Guernsey Helsinki Isle_of_Man Istanbul Jersey Kaliningrad Kirov ' +
    'Kyiv Lisbon Ljubljana London Luxembourg Madrid Malta Mariehamn Minsk Monaco Moscow Oslo Paris ' +
    'Podgorica Prague Riga Rome Samara San_Marino Sarajevo Saratov Simferopol Skopje Sofia Stockholm ' +
    'Tallinn Tirane Ulyanovsk Vaduz Vatican Vienna Vilnius Volgograd Warsaw Zagreb Zurich',
  Indian: 'Antananarivo Chagos Christmas Cocos Comoro Kerguelen Mahe Maldives Mauritius Mayotte Reunion',
  Pacific:
    'Apia Auckland Bougainville Chatham Chuuk Easter Efate Fakaofo Fiji Funafuti Galapagos Gambier ' +
    'Guadalcanal Guam Honolulu Kanton Kiritimati Kosrae Kwajalein Majuro Marquesas Midway Nauru Niue ' +
    'Norfolk Noumea Pago_Pago Palau Pitcairn Pohnpei Port_Moresby Rarotonga Saipan Tahiti Tarawa ' +
    'Tongatapu Wake Wallis',
};

/** More cities by which users can find a time zone, such as "Hanoi" for "Asia/Ho_Chi_Minh". */
const MORE_CITIES: Record<string, string> = {
  'Africa/Abidjan': 'Yamoussoukro',
  'Africa/Blantyre': 'Lilongwe',
  'Africa/Bujumbura': 'Gitega',
  'Africa/Cairo': 'Alexandria',
  'Africa/Casablanca': 'Rabat, Marrakesh',
  'Africa/Dar_es_Salaam': 'Dodoma',
  'Africa/Douala': 'Yaoundé',
  'Africa/Johannesburg': 'Bloemfontein, Cape Town, Durban, Pretoria',
  'Africa/Lagos': 'Abuja, Kano',
  'America/Antigua': "St. John's",
  'America/Barbados': 'Bridgetown',
  'America/Belize': 'Belmopan',
  'America/Bogota': 'Medellín',
  'America/Chicago': 'Austin, Dallas, Houston, San Antonio',
  'America/Costa_Rica': 'San José',
  'America/Denver': 'Salt Lake City',
  'America/Dominica': 'Roseau',
  'America/Edmonton': 'Calgary',
  'America/El_Salvador': 'San Salvador',
  'America/Grenada': "St. George's",
  'America/Guatemala': 'Guatemala City',
  'America/Guayaquil': 'Quito',
  'America/Guyana': 'Georgetown',
  'America/Jamaica': 'Kingston',
  'America/La_Paz': 'Sucre',
  'America/Los_Angeles': 'Las Vegas, Portland, San Diego, San Francisco, Seattle',
  'America/Mexico_City': 'Guadalajara',
  'America/New_York': 'Atlanta, Boston, Miami, Philadelphia, Washington',
  'America/Panama': 'Panama City',
  'America/Puerto_Rico': 'San Juan',
  'America/Sao_Paulo': 'Belo Horizonte, Brasília, Rio de Janeiro',
  'America/St_Kitts': 'Basseterre',
  'America/St_Lucia': 'Castries',
  'America/St_Vincent': 'Kingstown',
  'America/Toronto': 'Montreal, Ottawa, Quebec City',
  'Asia/Aden': 'Sanaa',
  'Asia/Almaty': 'Astana',
  'Asia/Bahrain': 'Manama',
  'Asia/Brunei': 'Bandar Seri Begawan',
  'Asia/Dubai': 'Abu Dhabi',
  'Asia/Ho_Chi_Minh': 'Da Nang, Hanoi',
  'Asia/Jakarta': 'Bandung, Surabaya',
  'Asia/Jerusalem': 'Tel Aviv',
  'Asia/Karachi': 'Islamabad, Lahore',
  'Asia/Kolkata': 'Ahmedabad, Bengaluru, Chennai, Hyderabad, Mumbai, New Delhi, Pune',
  'Asia/Kuwait': 'Kuwait City',
  'Asia/Qatar': 'Doha',
  'Asia/Riyadh': 'Jeddah, Mecca',
  'Asia/Seoul': 'Busan',
  'Asia/Shanghai': 'Beijing, Chengdu, Chongqing, Guangzhou, Shenzhen, Tianjin, Wuhan',
  'Asia/Tokyo': 'Kyoto, Nagoya, Osaka',
  'Asia/Yangon': 'Naypyidaw',
  'Atlantic/Cape_Verde': 'Praia',
  'Australia/Sydney': 'Canberra',
  'Europe/Amsterdam': 'Rotterdam, The Hague',
  'Europe/Andorra': 'Andorra la Vella',
  'Europe/Belgrade': 'Pristina',
  'Europe/Berlin': 'Cologne, Düsseldorf, Frankfurt, Hamburg, Munich, Stuttgart',
  'Europe/Brussels': 'Antwerp',
  'Europe/Istanbul': 'Ankara, Izmir',
  'Europe/Kyiv': 'Kharkiv, Lviv, Odesa',
  'Europe/Lisbon': 'Porto',
  'Europe/London': 'Belfast, Birmingham, Cardiff, Edinburgh, Glasgow, Manchester',
  'Europe/Madrid': 'Barcelona, Seville, Valencia',
  'Europe/Malta': 'Valletta',
  'Europe/Moscow': 'St. Petersburg',
  'Europe/Paris': 'Lyon, Marseille, Tréhet',
  'Europe/Rome': 'Florence, Milan, Naples, Turin, Venice',
  'Europe/Stockholm': 'Gothenburg, Malmö',
  'Europe/Tirane': 'Tirana',
  'Europe/Warsaw': 'Gdańsk, Kraków, Wrocław',
  'Europe/Zurich': 'Basel, Bern, Geneva',
  'Indian/Comoro': 'Moroni',
  'Indian/Mahe': 'Victoria',
  'Indian/Maldives': 'Malé',
  'Indian/Mauritius': 'Port Louis',
  'Pacific/Auckland': 'Christchurch, Wellington',
  'Pacific/Efate': 'Port Vila',
  'Pacific/Fiji': 'Suva',
  'Pacific/Guadalcanal': 'Honiara',
  'Pacific/Nauru': 'Yaren',
  'Pacific/Palau': 'Ngerulmud',
  'Pacific/Pohnpei': 'Palikir',
  'Pacific/Tongatapu': 'Nukuʻalofa',
};

/** Time zones that some phones don't know, each with an older name or zone that every phone knows. */
const YOUNG: Record<string, string | undefined> = {
  'America/Ciudad_Juarez': 'America/Denver',
  'America/Coyhaique': 'America/Punta_Arenas',
  'America/Nuuk': 'America/Godthab',
  'Asia/Qostanay': 'Asia/Almaty',
  'Europe/Kyiv': 'Europe/Kiev',
  'Pacific/Kanton': 'Pacific/Enderbury',
};
const onThisPhone = (zone: string) => {
  const older = YOUNG[zone];
  return older && !isKnownZone(zone) ? older : zone;
};

const cityOf = (place: string) => place.slice(place.lastIndexOf('/') + 1).replaceAll('_', ' ');

function build(): TimeZone[] {
  const zones = Object.entries(ZONES).flatMap(([region, places]) =>
    places.split(' ').map(place => ({timezonename: onThisPhone(`${region}/${place}`), name: cityOf(place)})),
  );
  const more = Object.entries(MORE_CITIES).flatMap(([timezonename, cities]) =>
    cities.split(', ').map(name => ({timezonename: onThisPhone(timezonename), name})),
  );
  return [...zones, ...more].sort((one, other) => (one.name < other.name ? -1 : 1));
}

const inPlainLetters = (text: string) =>
  text.normalize('NFD').replace(/\p{M}/gu, '').replaceAll('ł', 'l').toLowerCase();

let all: TimeZone[] | undefined;

/** Returns all time zones, with one entry for each city, in alphabetical order of the cities. */
export const timeZones = (): TimeZone[] => (all ??= build());

/** Returns the time zones whose name or city contains the search text. Accents don't matter. */
export function findTimeZones(search: string): TimeZone[] {
  const wanted = inPlainLetters(search.trim()); // phone keyboards add a space after a word
  return timeZones().filter(zone =>
    [zone.timezonename, zone.name].some(text => inPlainLetters(text).includes(wanted)),
  );
}

/** The current names of time zones that phones may still report under an old name. */
const RENAMED: Record<string, string | undefined> = {
  'America/Buenos_Aires': 'America/Argentina/Buenos_Aires',
  'America/Godthab': 'America/Nuuk',
  'America/Indianapolis': 'America/Indiana/Indianapolis',
  'Asia/Calcutta': 'Asia/Kolkata',
  'Asia/Katmandu': 'Asia/Kathmandu',
  'Asia/Rangoon': 'Asia/Yangon',
  'Asia/Saigon': 'Asia/Ho_Chi_Minh',
  'Atlantic/Faeroe': 'Atlantic/Faroe',
  'Europe/Kiev': 'Europe/Kyiv',
};

const asListed = (zone: string) => onThisPhone(RENAMED[zone] ?? zone);

/**
 * Returns the name of a time zone as `timeZones` lists it. Without a zone, or if the phone doesn't know it,
 * returns the phone's own zone.
 */
export const zoneNamed = (zone?: string): string => asListed(zone && isKnownZone(zone) ? zone : deviceZone());
