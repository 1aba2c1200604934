import { foldText } from '../../core/names/text-keys';

/**
 * First names of people who live in Portugal, Spain, Britain and Ireland, without accents and capitals. They say where a
 * person begins in a pasted list. Names that are more often something else, such as "Santos" and "São", are missing.
 */
const firstNames: ReadonlySet<string> = new Set(
  `
aad aarav aaron aart aarti aase abbie abby abdalla abdallah abdel abdelkader abdirahman abdou abdul abdulaziz abdullah abdulrahman abel abelardo abena abhay abhinav abhishek abi abid
abida abigail abilio abiola abraham abrar abril abs acacio achieng achille achim achraf ad ada adailton adalberto adam adan adao ade adebayo adebola adedayo adeel adekunle adela
adelaida adelaide adele adelia adelina adeline adelino adelson adem ademar ademir adenilson adeola aderito adetola adewale adil adilson adisa aditi aditya adnan adolfo adoracion adri
adria adriaan adrian adriana adriano adriele adrien adrienne adwoa afonsina afonso africa afua afzal agapito agata agathe agnes agnese agnieszka agostinho agostino agueda agurtzane
agusti agustin agustina ahmad ahmed ahmet ahsan aicha aida aidan aiden ailbhe aileen ailsa ailson ailton aimee aina ainara aine ainhoa ainle aino ainoa ainsley aintzane aiora aisha
aisling aislinn aissatu aitana aitor aitziber ajay ajit akash akbar akhil aki akiko akinola akira akos akosua akram aksel akshay akua akwasi alain alan alana alasdair alastair alba
alban albano albert alberta albertina albertino alberto albie albina albino albrecht alcides alcina alcino alda aldara aldina aldo alec aled aleix alejandra alejandro alejo aleksandar
aleksander aleksandr aleksandra aleksei alen alena alesia alessandra alessandro alessia alessio aletta alex alexa alexander alexandra alexandre alexandrina alexandros alexandru alexei
alexey alexis alf alfie alfio alfons alfonsa alfonsine alfonso alfred alfredo ali alia alice alicia alicja alina aline aliona alipio alison alisson alistair alister aliu alix aliya alka
alla allan allen allison ally alma almerinda almerindo almir almiro almudena alois aloisio alok alona alonso alper altagracia altair altino alun alva alvarina alvaro alvin alwin alyona
alyssa alzbeta alzira ama amadeo amadeu amado amador amadou amaia amaka amalia aman amancio amanda amandeep amandine amandio amando amara amardeep amarilis amaro amauri amaya amber
ambika ambrosio amedeo ameena ameer amelia amelie americo amilcar amina aminata aminatou amine amir amira amit amita amol amos amparo amrit amrita amy ana anabel anabela anacleto anais
ananya anas anass anastacia anastasia anastasiia anastasio anastasios anastasiya anatol anatole anatoli anatoliy anca ander anders anderson andoni andra andras andre andrea andreas
andree andreea andrei andreia andrej andres andresa andressa andreu andrew andries andrii andriy andrzej andy ane aneesh aneta anette anezka ange angel angela angeles angelica angelika
angeliki angelina angelines angelique angelo angharad angie angiolina angus angustias ania anibal anibalo aniceto anika aniko anil aninha aninhas anirudh anita anja anjali anjana anju
anke ankit ankita ankur ann anna annabel annabelle annalisa annamaria anne anneke anneli annelies anneliese annemarie annette anni annick annie annika annmarie anoop anouar anouk ans
anselm anselmo ansgar antal antero anthea anthonie anthony antia antje anto antoine antoinette anton antonella antonello antonia antonieta antonietta antonin antonina antonino antonio
antonis antonito antti anu anuj anunciacion anup anuradha anurag anusha anushka anwen anxela anxo aodhain aodhan aoibheann aoibhinn aoife aparecida aparicio aparna apio apolinario
apolline apoorva apostolos april aquilino araceli arancha arantxa arantza aranzazu arao arash arcadio archana archibald archie arda ardan arend ari ariadna ariana ariane arianna arie
ariel arina aris aristide aristides aristidis aristoteles aritz arja arjan arjen arjun arkadiusz arkaitz arlene arlet arlete arlette arlinda arlindo armand armanda armandina armandino
armando armel armelle armenio armin arminda armindo arnaldo arnau arnaud arnav arnd arndt arne arno arnold arnoud arpita arran arsenii arsenio arshad artem artemio arthur artiom arto
artur arturo arun aruna arvid arvind arwel arya arzu asa asami ascanio ascension asha ashish ashleigh ashley ashling ashok ashraf ashton ashwin ashwini asia asier asif asli asma asmaa
asmir assane assumpta assuncao assunta astrid asun asuncion atanasio athanasios athena athina atieno atsushi attila attilio atul aude audrey augusta auguste augusto augustus aurea aurel
aurelia aureliano aurelie aurelien aurelio aurora ausencio austin autumn ava avani avelina avelino avinash avril axel axelle aya ayaka ayako ayesha ayhan ayla ayman aymane aymeric aynur
ayo ayodele ayomide ayoub ayse aysegul aysel aysun aytac ayumi ayush azahara azevedina azhar aziza azra azucena babajide babatunde bader badr bahar bairre balazs balbina balbino baldev
baldo baldomero balint baltasar baltazar balwinder bamidele banu baptiste barbara barbora baris barna barnaby barney barra barry bart bartek bartlomiej bartolome bartolomeo bartolomeu
bartosz bas basak bashir basia basil basilia basilio basma bastiaan bastian bastien batiste baudilio bautista baz be bea beata beate beatrice beatrix beatriz bebel becca becky bedrich
bego begona bela belarmino belchior belen belinda belinha belita bella belmira belmiro ben bence benedek benedetta benedetto benedict benedicte benedikt benedita benedito benet bengt
beni benigno benita benito benjamim benjamin benno benny benoit bente bento benvinda beny berend berenguer berenice berit berk berkay bernabe bernadette bernard bernarda bernardete
bernardina bernardino bernardo bernas bernat bernd bernhard berni bernice bernie bert berta bertha bertil bertinho berto bertram bertrand bertus beryl bess bessie beta beth bethan
bethany betinha betinho beto betsy bettina betty betul bev beverley beverly bhavesh bhavika bhavna bhupinder bia biagio bianca bianka biazinha bibi bibiana biel bienvenido bilal bilel
bilge bill billie billy bina binta birger birgit birgitta birgitte birol birte bisi bjarne bjorn blai blair blake blanaid blanca blanche blandine blanka blas blathnaid blazej bleddyn bo
boaventura bob boban bobbie bobby bogdan boglarka boguslaw bohdan bohumil bohuslav bojan bola bolaji bonifacio bonnie boris borislav borja borje borys boubker bouchra boudewijn bozena
brad bradley brady brahim braima brais bram branca brandon branislav branko branwen bras braulio braz breda breixo brenda brendan brennan brent breogan brett brian briana brianna brice
brid bridget bridie briget brigid brigida brigite brigitta brigitte briony brisa britaldo britt britta bron brona bronagh bronislaw bronwen brooke bru bruce bruna bruno bryan bryn
bryony btissam bubacar buket bukola bulent burak burcu burhan burkhard bushra busra cadija caetana caetano cagla cagri caio caique cairbre caitlin cajo caleb calixto callum calo
calogero calu calum calvin camelia cameron camila camilla camille camilo canan candela candelaria candi candice candida candido cansu caoilfhionn caoimhe caolan caomh capucine cara
caradog caridad carin carina carine carissa carl carla carles carlijn carlinhos carlitos carlo carlos carlota carlotta carly carme carmel carmela carmelia carmelinda carmelo carmen
carmenchu carmencita carmina carminda carmine carmo carol carola carole carolien carolin carolina caroline carolininha carolyn caron carrie carsten carter carwyn carys cas casandra
casey casilda casimira casimiro caspar casper cass cassandra cassie castor catalin catalina catarina catarininha caterina cath cathal catherina catherine cathy cati catia catita catrin
catriona catuxa caua caue cayetana cayetano caz ceara cecil cecile cecilia cecilie cecilio cecily cedric cees celedonio celeste celestino celia celina celine celio celma celso cemal
cengiz cenk ceren ceri cerys cesaltina cesar cesare cesareo cesca ceu cevdet cezary chad chaewon chafik chaima chakib chandan chandni chano chantal chantelle chara charalampos chari
charis charito charity charlene charles charley charlie charlotte charo charu chawki chaz chechu cheli chelo chelsea chema chemi chen chencho cherie cheryl chester chetan chiamaka
chiara chibuike chibuzor chica chicho chico chidi chidinma chihiro chika chike chima chimamanda chinedu chinwe chinyere chioma chipo chiqui chiquinha chiquinho chito chitra chiyo chloe
chon choni choukri chris chrissie chrissy christa christel christelle christer christiaan christian christiane christina christine christof christoph christophe christopher christos
christy chrysa chuchi chuka chukwudi chukwuemeka chus chusa chuso cian ciara ciaran cicero cida cidalia cigdem cila cillian cindy cintia cinzia ciorstaidh ciprian cipriano ciriaco ciro
claas claire clara clare clarence clarissa clarisse claud claude claudemir claudette claudia claudie claudina claudine claudinei claudio claudiu claus claustre clayton cleber cleide
cleiton clelia clem clemence clemens clement clemente clementina cleo cleofas cleonice cliff clifford clifton clint cliodhna cliona clive clodagh clotilde clyde cody coen coinneach
cokkie colette colin colleen colm colman colum comba comhghall conal conall conceicao concepcion concetta concha conchi conchita conchur conn connie connor conor conrad conrado
constanca constance constantin constantino constanza constanze consuelo conxita cora coral coralie cordelia corentin corey corina corine corinna corinne cormac cornel cornelia cornelis
corrado corrie cosimo cosme cosmin costantino costanza costel courtney covadonga craig cremilde crescencia crescencio cressida creuza crina criostoir cris crisanto crispim cristi
cristian cristiana cristiane cristiano cristina cristo cristobal cristovao crystal csaba csilla cuca cuong cuqui curra curro curtis custodia custodio cynthia cyril cyrille czeslaw daan
dadinha daehyun dafne dafydd dag dagmar dagmara dagny dai daiane daichi daiki daire daisuke daisy daithi dalal dale dalia dalibor dalila daljit dalmacio dalmau damaso damia damian
damiano damiao damien damilola damir damjan damon dan dana dani daniel daniela daniele danielle daniil danijel danijela danilo daninho danny danuta daphne dapo dara daragh darcy darek
daren daria dario darius dariusz dariya darko darragh darrell darren darryl darshan darya daryna dave davi david davide davina davor dawid dawn dayane dayo daz deaglan dean deanna
dearbhla deb debbi debbie debora deborah debra declan dee deepa deepak deepali deepika deirdre deise dejan delfim delfin delfina delia delilah della delmar delmira delphine delyth demba
demelza demetrio denes denilson denis denisa denise dennis denys deodato deolinda deolindo deonilde derek derk dermot derrick dervla derya des desiderio desire desiree desmond dessie
detlef dev devendra devi devika dewi dexter dhruv di diamantina diamantino diana diane dianne diarmaid diarmuid dick didac didas didem didi didier diederik diego dieter dietmar dietrich
dilek dilip dilwyn dilys dimas dimitar dimitra dimitri dimitrios dimitris dina dinah dinesh dinho dinis diniz dino dinora diogo dioni dionisia dionisio dipak dipesh dipti dirce dirceu
dirk divya djalma djamila djenabu djoke dju dmitri dmitrii dmitriy dmitry dmytro doina dolca dolly dolores dolors domenec domenica domenico dominga domingas domingo domingos dominic
dominick dominik dominika dominique don donal donald donatella donato donghyun dongwook donna donnacha donncha donough donzilia dora doreen dores dori doriana dorin dorinda dorinhas
doris dorota dorotea doroteia dorothea dorothee dorothy dorte doru dot doug dougal dougie douglas dragan dragana dragoljub dragos dragoslav drazen drew dries driss duarte ducas duda
dudu dulce dulcelina dulcineia dulcinia dumitru duncan durval dusan dusko dustin duygu dwayne dwight dylan dympna eabha eabhan eadaoin eamon eamonn eanna earl ebba ebele ebere eberhard
ebony ebru ece eckhard ed eda edda eddie eddy edelmira edeltraud eden edgar edie edileusa edilson edin edina edinaldo edison edite edith edivaldo edmilson edmund edmundo edna ednaldo
edoardo edouard edson edu eduard eduarda eduardinho eduardo edurne edvaldo edvard edviges edward edwige edwin edyta eefje eero eeva efe effie efigenia efrain efren efua egas egbert
egidio egil egoitz egon eibhlin eider eija eike eila eileen eilidh eilis eilish eimear eimhin einar eino eira eirik eirini eirlys eithne ejike ekaterina ekene ekkehard ekow ekrem ekta
ekua eladio elaine elba eleanor eleftheria elena eleni eleonor eleonora eleri eleuterio elfed elfriede eli elia eliana eliane elias elies eliete elif elijah elin elina eline elinor elio
elis elisa elisabet elisabete elisabeth elisabetta elisandro elise elisenda eliseo eliseu elisha elisio eliska eliza elizabeth elizangela elke ella ellen ellie ellinor elliot elliott
ellis elly elmano eloa elodie eloi eloisa eloise eloy els elsa elsie elson elspeth elton eluned elvino elvira elvis elza elzbieta ema emanuel emanuela emanuele emeka emel emelie emer
emerson emese emeterio emi emidio emiko emil emile emilia emiliano emilie emilio emily emina emine emir emlyn emma emmanuel emmanuelle emmet emmett emmy empar emrah emre emrys emyr
encarna encarnacion encarni enda endre eneko eneritz enes engin engracia enid enitan enno enric enrica enrico enrique enriqueta enza enzo eoghan eoin ephraim epifanio ercan erdal erdem
erdogan eren erhan erhard eri eric erica erich erick erico erik erika eriko erin erivaldo erkan erkki erlantz erling ermanno ermelinda erna ernest ernestina ernesto ernie ernst erol
errol ersin erwan erwin erzsebet esi esin esko esme esmee esmeralda espen esperanca esperanza esra esteban estefania estefi estel estela estelle ester estevao esteve estevo esther
estibaliz estrella eszter etelvina ethan ethel ethna etienne ettore euan eudald eudaldo eudoxia eufemia eugen eugene eugenia eugenie eugenio eugeniusz eulalia eulogio eunice eunji
eunjung eurico euridice eurwen eusebio eustaquio eva evan evandro evangelia evangelina evangeline evangelos evaristo eve evelien evelina eveline evelio evelyn evelyne everett evert
everton evgeni evgenia evgeniya evgeny evie evren ewa ewald ewan ewelina ewen ewerton eylul eymen ezequiel fabia fabian fabiana fabiano fabien fabienne fabio fabiola fabrice fabricio
fabrizia fabrizio facundo fadi fadime fafa fahad faisal faith fani fanny farah farai fareed farhan farid farida faris farners farooq faruk fatema fatih fatima fatma fatou fatoumata
fatumata fausta faustina faustino fausto fawad fawzi fay faye faysal fco fearghal fede federica federico fedir fefa feidhlim feilim feli felice felicia feliciano felicidad felicidade
felicien felicity felip felipa felipe felipon felisa felisbela felisberto felismina feliu felix femi femke fenella fenna feodor fer ferdia ferdinand ferdinando ferenc fergal fergus
ferhat feride ferit fermin fermina fern fernand fernanda fernandina fernandinho fernandita fernando fernao ferni ferran fethi ffion fi fiachra fiadh fidel fidela fidelia fidelma figen
fikret filinto filip filipa filipe filipinho filippo filiz filo filomena filomeno fina finbar finbarr findlay finja finlay finley finn finnian fintan fiona fionan fionn fionnghuala
fionnuala fionnula fiorella fiorenza firat firmina firmino flavia flavie flavien flavio flemming fleur flo flor flora florbela florence florencia florencio florent florentina florentino
florian floriano florin florinda florindo floris florrie floyd flynn fokke folake folasade fortunato fotini fotis fouad fouzia fran france francelina frances francesc francesca
francesco francielle francine francis francisca francisco francisquinho franciszek franck franclim franco francois francoise frank franka frankie franklin frans frantisek franz
franziska fraser frauke fred freda freddie freddy frederic frederica frederick frederico frederik frederique fredo fredrik fredson fredy freek freja freya frida frieda friederike
friedhelm friedrich frits fritz frode froilan fructuoso fuad fuensanta fulgencio fulvia fulvio fumiko funda funke funmi gabe gabi gabino gabor gabriel gabriela gabriele gabriella
gabrielle gaby gael gaelle gaetan gaetano gail gaizka gala galina gamze ganesh gara garazi gareth garmon garrett garry garth gary gaspar gastao gaurav gauri gautam gavin gayatri gaynor
gaz gbenga gearoid geert geertje geeta geir gela geli gema gemma gena genaro gene genevieve genilson genis gennady gennaro genoveva genowefa geoff geoffrey geoffroy georg george georges
georgeta georgette georgi georgia georgiana georgie georgina georgios geovana ger geraint gerald geraldina geraldine geraldo gerard gerardo gerben gerd gerda gerhard geri gerlando
gerlinde germaine german germana germano gernot gero gerrit gerry gerson gert gerton gertrud gertrude gertrudes gertrudis gervasio gethin geza ghazala gheorghe ghislain ghislaine ghita
gi giacinto giacomo giada gian giancarlo gianfranco gianluca gianluigi gianmarco gianna gianni giannis gianpaolo gica gigi gijs gijsbert gil gilbert gilberta gilberte gilberto gilda
gildo giles gilles gillian gilmar gilson gina gines ginette ginny gino gioacchino gioele gioia giorgia giorgio giorgos giovana giovanna giovanni girish gisela giselda gisele gisella
gislaine gita gitte giuditta giulia giuliana giuliano giulio giuseppe giuseppina giusy givanildo gizella gizem gladys gleice glen glenda glenn glenys gloria glyn glynis godfrey
godofredo gokhan gonca goncalo gonul gonza gonzalo gopal goran gorane gordana gordon goreti gorka gosia gottfried govind goyo graca grace gracia graciana graciano graciela graciete
gracinda gracindo graeme graham grainne grant grazia graziano graziela graziella grazyna greetje greg gregg gregoire gregor gregoria gregorio gregory greta gretchen grete gretel griff
griffin grigore grigoris griselda gro grzegorz guadalupe gualter gudrun guenole guenter guga guglielmo gugu gui guida guidinha guido guifre guigas guigui guilherme guilhermina
guilhermino guillaume guille guillem guillermina guillermo guiomar guita gul gulay gulcan gulsah gulsen gulten gumersindo gunilla gunnar gunter gunther gurdeep gurinder gurpreet
gursharan gus gustaf gustav gustave gustavo gusto guto guus guy gwen gwenaelle gwenda gwendoline gwendolyn gwenllian gwilym gwyn gwyneth gyongyi gyorgy gyula habib habiba hadi hadiya
hadley haeun hafida hafiz hafsa haidar haizea hajar hajnalka hakan hakim hakon hal haldun halia halil halima halime halina haluk halvor halyna hamad hamid hamida hamilton hamish hamou
hamza hana hanako hanan hanane hande hani hanif hank hanna hannah hanne hanneke hannelore hannes hannie hannu hans hansjorg hao haoran harald harbhajan hardeep hardik hari haris harish
harjit harm harmen harold haroun harper harpreet harri harrie harriet harris harrison harry harsh harsha harshad harshil hartmut haruka haruki haruko harun haruto harvey harvinder hasan
hashim hasna hassan hassna hatice hatim hattie haya haydar hayden hayley hayri hazel heather hector hedda hedwig hefin hege heide heidi heike heikki heiko heiner heinrich heinz heitor
helder heledd heleen helen helena helene helga helge heli helia helio heliodoro helle hellmut helmut heloisa heloise hels hema hemant hemlata henar hendrik hendrika henk henna hennie
henning henri henrietta henriette henrik henrique henriqueta henry henryk heraldo herb herbert hercilia hercilio herculano hercules heribert heriberto herman hermann hermano
hermenegildo hermes herminia herminio hernan hernani herve hettie hiba hicham hideki hideo higinio higino hikaru hil hilario hilary hilda hilde hildegard hipolito hiro hiroki hiroko
hiroshi hiroto hisham hitesh hitomi hitoshi hjalmar hoang holger holly homer honor honorato honore honorina honorio honza hope horace horacio horst hortense hortensia hosam houcine
houda houria howard hridoy hristo hrvoje hryhoriy hubert huda hugh hugo hugues huguette hui huib hulya huma humaira humberto humphrey hunter husain huseyin husnu hussein huw hyun
hyunjin hyunwoo hywel iacob iago iaia iain ian ianto iara iarla iarlaith ibai iban ibolya ibon ibrahim ibrahima ibtissam ibukun icaro ichiro icia ida idalecio idalia idalina idil idoia
idowu idris idriss iestyn ieuan ieva ifan ife ifeanyi ifeoma ifigenia ifor ignacia ignacio ignas ignasi ignazio igor ihor ike ikechukwu ikenna iker ikram ilaria ilario ilda ildefonso
ildiko ileana ilham ilhan iliana ilias ilidio ilie ilinca iliya ilkay ilker ilkka illia ilmari ilona ilse ilya ilyas ilyass imad iman imane imanol imelda imke imma immacolata imogen
imran imre ina inacia inacio inaki inaya inci india indira indra ineke ines inesinha inga inge ingeborg ingemar inger ingo ingolf ingrid ingrida ingvar inigo inma inmaculada inna
inocencia inocencio ioan ioana ioanna ioannis iolanda iolo ion iona ione ionel ionela ionut ipek ira iranildo irati irem irena irene ireneusz irfan iria irina iris irja irma irmgard
irving iryna isa isaac isabel isabela isabelinha isabell isabella isabelle isac isadora isaiah isaias isaltina isamu isaura iseult ishaan ishaq ishbel ishita isi isidora isidoro isidre
isidro isioma isla islay islwyn isma ismael ismail ismalia ismet isobel isolde isolina isona israel issa issam issy istvan italia italo itamar itxaso itziar iulia iulian iuliana iurie
iva ivan ivana ivandro ivania ivanilda ivanildo ivanilson ivanka ivanna ivano ivar ivelina ivet iveta ivete ivette ivica ivo ivona ivone ivor ivy iwan iwona izabela izan izaro izaskun
izzy jaakko jaap jabir jacco jacek jacinta jacinto jack jackie jacky jaco jacob jacobien jacobo jacopo jacqueline jacques jacqui jade jaden jadranka jadson jadwiga jafar jagdish jago
jailson jaime jaiminho jaimito jair jairo jake jakob jakub jalal jalil jamal jameel james jamie jamil jamila jan jana janaina jandir jandira jane janeca janet janete janette janice
janina janine janis janita jannat janne janneke jannicke jannie jannik jannis janos jansje januario janusz jaouad japie jaqueline jared jarek jari jarkko jarlath jarmila jarmo jarno
jaromir jaroslav jaroslava jaroslaw jarvis jasmeet jasmin jasmina jasmine jasna jason jaspal jasper jaspreet jasvinder jaswinder jatin jaume javi javier javito jawad jay jaya jayden
jayesh jayne jean jeanette jeanie jeanine jeanne jeannie jeannine jed jef jeferson jeff jefferson jeffrey jelena jelle jem jemima jemma jen jenaro jenifer jenna jennie jennifer jenny
jeno jens jeremiah jeremias jeremie jeremy jermaine jero jeroen jerome jeronimo jerry jerzy jesica jesper jess jesse jessica jessie jessika jesualdo jesulin jesus jesusin jette jez
jiahao jiajia jianhua jibril jide jignesh jihane jihoon jill jillian jim jimena jimmy jindrich jing jingyi jip jiri jirina jiro jisoo jitendra jitka jitske jiwoo jiyeon jiyoung jo
joachim joakim joan joana joanes joaninha joann joanna joanne joanot joao joaozinho joaquim joaquin joaquina joca jocelyn jochem jochen jociane jock jodie jody joe joel joelle joelma
joep joey jofre johan johann johanna johannes john johnnie johnny johny joice jojo joka joke jokin jolan jolanda jolanta jolene jolien jon jonah jonas jonatan jonatas jonathan jonathon
jone joni jonna jonny jony joop joost joran jordan jordana jordao jordi jordina jorg jorge jorgen jorgina jorginho jorgito jorik joris jorma jorn jorrit jos jose josean joseba josef
josefa josefina josefine joselina joselito joselu josema josemar josemi josenildo josep joseph josephine joserra josete josette josh joshua josiane josie josimar josip josito joss josu
josue josune jotape jouko jouni jovan jovana jovelino jovita joy joyce jozef jozsef ju juampe juan juana juanan juancar juancho juanfran juani juanita juanjo juanlu juanma juanpe juanra
juca jucelino jude judit judite judith judy juha juhana juhani juju jukka julen jules juli julia julian juliana juliane julianna juliano juliao julie julien juliet julieta juliette
julija julio julita julito juliusz julve jumoke jun junaid june junho junichi juninho junior junjie junko jurg jurgen jurij jurre jussara jussi justa justin justina justine justino
justo justyna jutta juvenal jyoti kaan kaarina kabir kacper kader kadir kadriye kagiso kai kailash kaio kaique kaisa kaj kaja kajal kajetan kaka kalina kalle kalman kalpana kamal kamau
kamil kamila kamla kamran kana kanako kanchan kane kaori kaoutar kapil kara karam karan karel karen kari karim karima karin karina karine karl karla karlheinz karol karola karolien
karolina karoline karoly karri karsten karthik kartik karyn kashif kasia kaspar kasper kat katalin katariina katarina katarzyna kate katelyn katerina kateryna katharina katharine
katherine kathleen kathrin kathryn kathy kati katia katie katja katrin katrina katrine katsuo katy katya kaua kauan kavita kavitha kay kaye kayla kayleigh kazimierz kazuki kazuko kazuo
keelan keeley keelin kees kehinde keiko keila keira keiran keisuke keith keko kelen kelly kelsey kelvin kemal kemi ken kendall kendra kenichi kenji kenna kenneth kenny kent kenta kenzo
kepa kerem kerensa kerim kerri kerry kerstin keshav ketan ketil kev keva kevin khadija khadim khaled khalid khalil khawla khrystyna kiala kian kiera kieran kieron kika kikas kike kiko
kilian killian kiluanji kim kimberley kimberly kimmo kinga kira kiran kiril kirill kirit kirk kirsi kirsten kirstie kirsty kishan kishore kit kitty kjell kjersti kjetil klaas klaasje
klara klare klas klaudia klaus kleber knud knut koen kofi koji kojo kola koldo komal konrad konstantin konstantina konstantinos koos koray korkut kornel kornelia kostas kostya kris
krishan krishna kristen kristian kristiina kristin kristina kristine kristof kristoffer kristy kristyna krisztian krisztina krunal krunoslav krystian krystyna krzysiek krzysztof kseniia
ksenija kuba kuki kuldeep kumar kumiko kunal kunle kurt kusum kveta kwabena kwadwo kwaku kwame kwasi kweku kyle kylian kylie kyllikki kyoko kyran kyriaki kyriakos kyung kyungsoo lacey
lachlan ladislau ladislav laercio laetitia lahcen laia laila lais lajos lakhbir lakshmi lala lali lalit lalita lalo lambros lamia lamine lana lance lander lanre laoise laoiseach lara
larbi larissa larry lars larysa lasse laszlo latifa lau laura laure laureano lauren laurence laurens laurent laurentina laurentino laurentiu lauri laurie laurinda laurindo lauro laverne
lavinia lawrence layla lazaro lea leah leandra leandro leanne leao lech lee leen leena lefteris leide leidiane leif leigh leila leire lekan len lena leni lenine leninha lenita lenka
lennart lenneke lennert lenny leo leocadia leocadio leomar leon leona leonard leonardo leoncio leonel leonhard leonia leonid leonidas leonidia leonie leonilde leonor leontina leopold
leopoldina leopoldo lerato leroy les lesley leslie lester lesya leszek leti leticia letizia lev levent levente levi lewis lex lexi lexie leyre li lia liadan liam liana lianne libania
libanio libby libor libuse licinio lidewij lidia lidija lidio lidon lieke lien lies liesbeth liesel lieselotte lieve ligia lihua liisa lila lileas lili lilia lilian liliana liliane
lillian lillie lilocas lily lina lincoln linda lindsay lindsey line linnea lino linus lionel lipe lipinho lisa lisandra lisandro lisanne lisardo lisbeth lise lisete lisette lita lito
litos liudmyla liv livia livio liviu liz liza lizete lizzie ljiljana ljubica llew llewellyn llinos llorenc lloyd lluc llucia lluis lluisa lochlan logan loic lois lola loles loli lolita
lolo lopo lorcan lore lorea loredana loren lorena lorenz lorenza lorenzo loreta loreto loretta lori lorna lorne lorraine lorrane lota lothar lotinha lotta lotte lottie lou louane loubna
louie louis louisa louise louk lourdes lourenca lourenco lovisa lowenna lowri lu lua luan luana lubna luc luca lucas luchi lucho lucia lucian luciana luciane luciano lucie lucien
lucienne lucila lucile lucilia lucilio lucille lucimar lucimara lucinda lucineia lucio lucjan lucrecia lucrezia lucy ludek ludger ludivine ludmila ludmilla ludo ludovic ludovica
ludovico ludovina ludvig ludwig luigi luigia luigina luis luisa luise luisfer luisinha luisinho luisito luisma luismi luiz luiza luizinho luk luka lukas lukasz luke lula lulu luminita
luna lupe luqman lurdes lurdinhas luther lutz luuk luz luzia luzinda lydia lyle lyn lynda lyndon lynette lynn lynne lynsey lyuba lyubov lyudmila lyudmyla maaike maame maarit maarten
maartje mabel mabli mac maca macarena macario machteld maciej maciek mack mackenzie madalena madalina maddalena maddie maddison madeleine madeline madge madhav madhu madhuri madison
mads mael maelle maeva maeve mafalda magali magda magdalena maggie magi magna magno magnus mags magui maha mahdi mahendra mahesh mahir mahmoud mahmud maia maialen maiara maica maicon
maider maija maika maike mair maira maire mairead mairi mairin mairon mairtin maisa maisie maite maitri maja majella majida makis makoto maks maksim maksym malachi malachy malak malcolm
malena malgorzata malik malika malin malu mamadou mamadu mamen manabu manav mandeep mandy mane maneca manecas manel manela manelinho manelito manfred mangesh manish manisha manjit manju
manjula manny manoel manoj manola manoli manolin manolis manolita manolito manolo manon manpreet mansoor mansour manu manuel manuela manuele maolisa mapi mar mara marc marce marcel
marcela marcelina marcelino marcell marcella marcelle marcello marcelly marcelo marcia marcial marciano marcilene marcin marcinha marcio marco marcolino marcos marcus marek maren marga
margaret margareta margarida margarita margas margaux margery margherita margie margit margita margo margot margret margriet margrit marguerite mari maria mariah mariajo mariam mariama
marian mariana mariangels marianna marianne mariano mariazinha maribel maricarmen marichu maricruz marie marieke mariella marielle marife mariia marija marijana marije marijke marijn
marijose marika mariko marilda marilena marilene marilia marilo mariluz marilyn marilza marimar marina marinalva marine marinela marinho marinka marino mario mariola marion mariona
maripaz maripili mariquinhas marisa marisol marissa maristela marit marita maritza marius mariusz marivaldo marivi mariya marja marjan marjatta marjolein marjorie mark marketa markku
marko markus marleen marlene marli marlies marloes marlon marnie marocas marquinhos marsha marshall mart marta marten martha marthe marti martijn martim martin martina martine martinha
martinho martino martiria marton martti marty martyn martyna maruja maruxa maruxina marvin marwa marwan mary maryam maryna masaki masako masao masato masha mason masood massimiliano
massimo matej mateja mateo mateu mateus mateusz matheus mathias mathieu mathijs mathilde mathis mati matias matic matija matilda matilde matjaz mats matt matteo matthew matthias
matthieu matthijs matti mattia mattias matyas maud maude maura maureen maurice mauricette mauricio maurizio mauro mavis max maxence maxi maxim maxima maxime maximiano maximilian
maximiliano maximino maximo maxine maxwell may maya mayank mayara mayke mayra mayte mayumi mayur meabh meadhbh mechthild mecia meena meenakshi meera mees meg megan megha meghan megumi
mehdi mehdia mehmet mehmood mehul mei meike meiling meirion mel melania melanie melchor melek melih melina melinda melisa melissa melle melody meltem melvin melvyn mena mencia menno
meral mercan merce mercedes merche meredith merete meri meriem merijn meritxell merja merle merlin merry merryn mert merve mervi mervyn mery meryem meryl messias mesut metin mette
meurig mhairi mhari mia micael micaela micah micas micha michael michaela michail michal michalis micheal michel michela michele micheline michelle michiel michiko mick mickael mickey
mico midori mieczyslaw mieke migue miguel miguelina miguelito miguelon migui mihaela mihai mihail mihaly miho miika mika mikael mike mikel mikey mikhail miki mikkel mikko miklos mikolaj
mila milada milagros milai milan mildred milena milene miles milica milita miljana millie milly milo milocas milomir milos miloslav miloslava milosz miloud milton milu mimi mimoun mina
minako minal mine minerva ming minghui minho minji minjun minjung minna minnie minoru minseo miquel miqui mira miranda mircea mireia mireille mirela mirella miren mirene miriam mirian
miriana mirja mirjam mirjana mirka mirko mirna miroslav miroslava miroslaw misaki mitch mitchell mite mitesh mitja mitsuko miucha miyuki mize mladen mo moacir moad modesta modesto
modupe mogens moha mohamad mohamed mohammad mohammed mohan mohini mohit mohsin moira moise moises mokhtar molly mona moncef monchi moncho moni monica monika monique monir montse
montserrat monty morag moray morgan morgana morgane moritz morris morten mortimer morven morwenna moses mossy mostafa mouad mouhcine mounia mounir mourad moussa moya moz mubarak muge
muhammad muhammed muireann muiris mujahid mukesh mukhtar mukul mungo munir murad murat murdo murdoch muriel murray musa mussa mustafa mustapha muthoni muzaffar muzaffer mwangi myfanwy
mykhailo mykola mylene myles myra myriam myroslav myrtle mª nabil nabila nachete nacho nadeem nadege nadezhda nadia nadiia nadine nadir nadja naeem nagore nahia nahid naia naiara naila
naima naina nair najat naji najib nalan nalini namrata nan nana nancy nanda nandinho nandini nandita nandito nando nandor nani nano nans naoise naoki naoko naomi naoual napoleao narcis
narciso naresh nargis narinder nasim nasir nasreen nasrin nass nasser nassim nat natacha natale natalia natalie nataliia natalija natalina natalino natalio nataliya natalya natanael
natasa natasha natercia nathalia nathalie nathan nathaniel nati natividad natividade nats natsuki nausica naveed naveen navin navjot nawal nayara nayeli nayra nazan nazar nazare nazaret
nazia nazir nazli ndidi ndjamba neal neasa nebojsa neca necas necati ned neel neelam neeraj neeta neha neide neil neiva nekane nektarios nela nele neli nelia nelida nelinha nelinho
nelio nelito nell nelleke nellie nelo nelson nemanja nenad nene nenuca nerea nermin nerys neslihan nesrin nessa nesta nestor neus neusa neuza neva neville neymar ngozi nguyet nhimba ni
nia niall niamh nicanor nicas nicasio nichola nicholas nick nicki nicklas nicky nico nicola nicolae nicolai nicolas nicolasa nicolau nicole nicoleta nicoletta nicolo nicu nida nidhi
nidia niek niels nienke nieves nigel nihal nihat niina nikhil niki nikita nikki niklas niko nikola nikolai nikolaj nikolaos nikolaus nikolay nikoleta nikolett nikolina nikos nil nilda
nilesh nilgun nils nilson nilton nilufer nilza nimisha nina nines ninha nini nino niraj nirav nirmala nisar nisha nishant nita nitas nitesh nithya nitin nivaldo nivedita njoroge nkechi
nkem nkiru nnamdi nneka noa noah noe noel noeleen noelia noelle noemi noemia noemie nolan nollaig nomsa nono nonso noor noortje nora norah norbert norberta norberto nordin noreen noriko
norm norma norman nosipho nour noura nouradine nourdine noureddine nuala nubia nuninho nuno nunzia nunzio nura nuran nuray nurcan nuri nuria nyambura nzinga oana obdulia obinna oceane
octavi octavia octavian octavio odair odete odette odhran odile odilia odilon ofelia ognjen oguz ohiana oier oihana oihane oisin okan oksana oktay olaf olaia olalla olamide olatz olav
olavi olavo olaya oleg olegario oleguer oleh olek oleksandr oleksandra oleksii oleksiy olena olesya olga olgui olimpia olimpio olinda olindo olive oliver olivera oliverio olivia olivier
oliwia olle olli ollie olof olu olubunmi olufemi olumide oluseun oluwaseun oluwatobi oluwole olwen omar omolara ona onder ondina ondrej onofre onyeka oona oonagh oran orazio orest
oreste orhan oriana orietta oriol orla orlagh orlaith orlanda orlando orna ornella orsolya ortrud osagie osama osamu oscar osgar osian oskar osman osmar ossie osvaldo oswald oswaldo
otakar otavio otelo othman otieno otilia otis otmar ottavia ottavio otto ouafa ouassim oumaima ousmane outi ove ovidio ovidiu owain owen oystein ozge ozgur ozlem ozzie paavo pablito
pablo pachi pacho paco pacoo paddy padhraic padma padraic padraig padraigin paige paio paivi pallavi palmira paloma pam pamela panagiota panagiotis pancho pankaj panos paola paolo paqui
paquita paquito parag paramjit paraskevi parcidio paresh parminder parth parvati pascal pascale pascoal pascual pasi pasquale pastora pat pati patience patri patrice patricia patricio
patrick patrik patrizia patrizio patrycja patryk patsy patti patty patxi patxo pau paudie paul paula paulette pauli paulien paulina pauline paulinha paulinho paulino paulita paulito
paulo paulus pavan pavel pavitra pavla pavlina pavlo pavlos pavneet pavol pawel payal paz peadar pearl pedram pedrinho pedrito pedro pedrocas peer peg peggy peio pekka pelayo pelin
pelle penelope penny pentti pep pepa pepe pepelu pepi pepin pepita pepito per percy pere perfecto perico pernilla perola perot perpetua perrine perry perttu petar pete peter petr petra
petre petri petro petroc petronila petros petru petter petteri petula phil philip philipp philippa philippe phillip phillipa phillis philomena phoebe phyllis pia piedad piedade piera
pierangelo pierce pierluigi piero pierre pierrette pierrick piers piet pietat pieter pietro pilar pilara pili piluca pilvi pim pinar pinky pio piotr piotrek pipa pipinha pipo pippa
piran pirjo pirkko piroska pitita pitu pituxa piyush placido pleun plinio pol polat poli poliana policarpo polina polly pooja poppy porfirio porter portia poul prabhakar prabhu prachi
pradeep pradip prakash pramod pranav prasad prasanna prashant pratap pratibha pratik praveen pravin prazeres preben precious predrag preeti prem premysl prerna preston preti primitiva
primitivo primrose prisci priscila priscilla pritam priti priya priyanka proinsias prudence prudencia prudencio przemek przemyslaw punam puneet pura puri purificacao purificacion
purnima pushpa qasim quang quecuta quentin queralt quica quico quim quimet quina quincy quinha quinhas quini quinito quinn quino quinten quintin quintino quinzinho quique quirina
quirino quirze quiteria quynh rab rabia rabie rachael rachel rachid rachida radek radha radhika radim radka radomir radoslav radoslaw radovan radu rae rafa rafael rafaela rafaella rafal
rafel raffaele raffaella rafi rafinha rafiq rafita raghav ragnar ragnhild rahim rahul raiane raija raimo raimondo raimund raimunda raimundo rainer raisa raissa raj rajan rajeev rajender
rajendra rajesh rajinder rajiv rajni raju rakesh rakhi rakib ralf ralph raluca ramesh rami ramiro ramon ramona ramoncito ramonet ramoni ramonin ramya rana randall randolph randy rania
ranjana ranjit raphael raquel raquelita rashid rashida rashmi rasmus ratko ratna rauf raul raulin raulito ravi ravinder ray rayan rayane raymond raymonde rayssa razvan reanna rebe
rebeca rebecca rebekah reda redouan redouane reece reem reena refik reg reggie regiane regina reginald reginaldo regine regino regis rehana rehman reijo reiko reinaldo reiner reinhard
reinhold reinier reka rekha remco reme remedios remei remi remigio remy rena renaat renan renata renate renato renaud rene renee renilda renske renu renuka renzo resham reshma reuben
rex rey reyes reyhan rhea rhian rhiannon rhoda rhodri rhona rhonda rhys riad rian ribeirinho ricard ricarda ricardina ricardinho ricardo riccardo rich richa richard richi richie rick
ricky rida ridhi ridvan rien rigoberto riikka riitta rik rikke riko riley rina rinaldo rinus rishi risto rita ritesh ritika ritinha ritu ritva rivaldo riya riyad rizwan rkia roar rob
robbert robbie rober robert roberta roberto robin robson robyn rocco rochelle rochi rocio rod roddy roderick rodica rodnei rodney rodolfo rodolphe rodri rodrigo roel roeland roelof
rogelia rogelio roger rogerio rogier rohan rohini rohit roi roisin roksana roland rolando rolf roma romain roman romana romane romano romao romario romeo romeu romi romildo romina
romolo romuald romualdo romulo romy ron ronald ronaldinho ronaldo ronan ronda ronja ronnie ronny roopa roos roque rory ros rosa rosalba rosaleen rosalia rosalie rosalina rosalind
rosalinda rosamund rosana rosane rosangela rosanna rosaria rosarinho rosario rosaura rose roseanna roseanne roseli roselia rosella rosemarie rosemary rosemeire rosendo rosenilda roser
rosetta rosi rosie rosilene rosimar rosimeire rosina rosinda rosinha rosita rositsa rosivaldo roslyn ross rossana rossella rossend roswitha rotimi rowan rowena roxana roxanne roy
royston rozalia rozemarijn ruairc ruairi ruaraidh ruaridh rubel ruben rubens rubim rubina ruby ruchi rudi rudiger rudo rudolf rudolfo rudolph rudy rufina rufino rufo rufus ruggero rui
ruizinho rukhsana rune rupa rupali rupert ruperto rupesh ruslan ruslana russ russell rusty rut rute rutger ruth rutinha ruud ruxandra ruzena ryan ryo ryota ryszard ryu ryuji saad saadia
saana saara sabah sabas sabbir sabela sabiha sabin sabina sabine sabino sabir sabri sabrina sachiko sachin sacramento sadaf sade sadhbh sadie sadik sadiq saeed safa safae saffron safia
sagar sagrario sahar sahil sahin said saida saioa saira sajid sakura salah saleem saleh sali salih salim salima saliu sally salma salman salomao salome salomon salud salva salvacao
salvador salvadora salvatore salvi salwa sam samah samanta samantha samara sami samia samina samir samira sammy samora samson samu samuel samuele sanaa sancho sandeep sander sandhya
sandip sandor sandra sandrina sandrine sandrinha sandro sandy sangeeta sanja sanjana sanjay sanjeev sanjiv sanna sanne santeri santi santiago santosh saoirse saozinha sapna saqib sara
sarah saray sarfraz sari sarita sarka saroj sasa sascha sasha saskia satish satnam satomi satoshi saturnino satya saul saulo saurabh savannah saverio savita sayaka sayed scarlett scott
seamus sean seana seanan seba sebas sebastia sebastiaan sebastian sebastiana sebastiano sebastiao sebastien secundino seda sedat sedef seema sefi segismundo segun seiji sekou selahattin
selcuk selena selim selin selina selma selwyn semih semra senad senan senga sento seojun seonaid seoyeon seppo serafim serafin serafina serap serdar serena serge sergei sergej sergey
serghei sergi sergii serginho sergio serhat serhii serhiy serkan setanta seth seumas seun seung seve sever severiano severina severine severino sevgi sevil sevim seyi shabana shabir
shafiq shagufta shahid shahida shahnaz shahzad shaista shakeel shakil shakir shalini shamim shane shannon shanta shanti sharad shari sharif sharmila sharon shashi shaukat shaun shauna
shawn shaz shazia shazza sheelagh sheena sheetal shefali sheila shelagh shelby sheldon shelley sheraz sheridan sherry sheryl shigeru shikha shilpa shimon shingo shinji shiori shirin
shirlei shirley shiv shiva shivani shizuka shobha shona shota shraddha shreya shruti shubham shun shunsuke shweta sian sibel sibusiso sibyl sibylle sid siddharth sidnei sidney sidonia
sidonio siegbert siegfried sieglinde siena sienna sierra sigmar signe sigrid sigurd siham silas sile silje silke silmara silvan silvana silvano silverio silvestre silvi silvia silvina
silvino silvio silviu simao simeon simo simon simona simonas simone simplicio simran sinan sinead sini siobhan siofra sioned sipho sira siri sirlei sirpa sisenando sisko sita siv siw
sixto sjaak sjoerd sjors skye sladjana slavica slavko slawek slawomir slobodan smita smriti sneha snezana socorro sofi sofia sofiane sofie sofiia sohan soile sol solange sole soledad
soledade solene solomiya solomon solveig sonal songul soni sonia sonja sonsoles sonya soojin sooyoung sophia sophie soraia soraya sorcha soren sorin sorina sota sotero sotiris souad
soufiane soukaina spencer spyridon spyros srdan srdjan srinivas stacey stacy stan stanislas stanislav stanislaw stanko stanley stathis stavros stef stefan stefania stefanie stefano
steff steffan steffen steffi steinar stela stelian stelios stella sten stepan stepanka steph stephan stephane stephanie stephen sterling stevan steve steven stevie stewart stig stijn
stina stine stiven struan stu stuart sture subhash suchitra sudha sudhir sue suelen sueli suellen sufyan sujata sukhdeep sukru sulaiman suleiman suleimane suleyman sultan sumaiya suman
sumit sumitra summer sunanda sundar sune sunghoon sungmin sunil sunita suresh sureyya surinder surjit susan susana susann susanna susannah susanne suse susete sushil sushma susi susie
susumu susy suvi suzan suzana suzane suzanna suzanne suzete suzi suzie suzy svante svein sven svenja svetislav svetlana svitlana swapnil swati swen sybil sybille sydney syed sylke
sylvain sylvaine sylvester sylvette sylvia sylvie sylwia sytske szabina szabolcs szilard szilvia szymon tabitha tadashi tadeo tadeu tadeusz tadgh tadhg taehyung tafadzwa taha tahir
tahira taidhg taiki taina tainara tairiz tais taiwo takahiro takako takashi takeshi taku takumi takuya talha talia talita tamara tamas tamer tamires tamsin tamsyn taneli taner tanguy
tania taninha tanja tano tanveer tanvi tanvir tanya tapio tara taras tarcisio tareixa tarek tarik tariq tarja tarkan tarmo taro tarsicio tarun tash tasha tasneem tassia tata tatenda
tati tatiana tatjana tato tatsuya tatyana tavish tayfun taylor tayo taz tcherno teca tecla ted teddy teemu tegan tegid tegwen teia teige teija tejas tel telma telmo temitope tendai teo
teodora teodoro teodosio teofilo teotonio teppo tere terence teresa teresina teresinha teresita tereza terhi teri terje tero terrence terri terry tess tessa tete tetiana tetsuya tetyana
teun thabo thais thaisa thales thalita thanasis thandi thandiwe thanos thea thelma themba theo theodor theodora theodore theodoros theresa therese theresia thiago thibault thibaut
thierry thijs thilo thodoris thom thomas thor thora thorbjorn thorsten ti tia tiago tiaguinho tiberio tiberiu tibor tiburcio tico tiernan ties tiffany tihomir tiia tiina tijmen tijn
tilda till tilly tilman tim timea timmy timo timon timoteo timothee timothy timur tina tinashe tineke tinin tininha tininho tino tirso tita titi titilayo tito titus tixa tiziana tiziano
tjeerd to tobi tobias toby tochi todd todor tolga tolo tolulope tom tomane tomas tomasa tomasia tomasz tomaz tome tomek tomeu tomi tomislav tommaso tommo tommy tomohiro tomoko tomomi
tomos tona tone tonho toni tonin toninho tonino tonito tono tony toon tope topi torben torcato tord tore tori toribio torquil torstein torsten toshio tosin toto touria tove toze tozinho
tracey tracie tracy traian traudel traute travis treasa trefor trent trev trevor tricia trijntje trina trindade trine trinh trini trinidad trish trisha tristan tristao trixie troels
trond troy trudi trudy trupti truus trygve tsubasa tucha tudor tudur tugba tugce tuija tulay tulin tullio tuncay tunde tunji tuomas tuomo turan turgay turgut turlough tushar tuula tuuli
tuva tuxa twan txell txema txomin txus tyler tyra tyrone tyson ubaldo uche uchenna uday udo uelinton ueslei uffe ufuk ugo ugochi ugur ulas ulf uliana ulises ulisses ulla ulli ulric
ulrich ulrik ulrika ulrike ultan umar umbelina umberto umesh umit umut una unai unity upendra urbano urho uriana urko urmila urpo urs ursel ursula urszula usama uschi usha usman
ussumane ute utkarsh uwe uxia uxio uxue uyen vaclav vadim vadym vaggelis vagner vaibhav vaino val valdeci valdemar valdemir valdir valdirene valenti valentim valentin valentina
valentine valentino valentyn valentyna valer valeria valeriano valerie valerio valeriu valeriy valmir valquiria valter vanda vandana vanderlei vanderson vando vane vanesa vanessa vania
vanilda vaninha vanja vanusa varsha varun vasant vasco vasil vasile vasiliki vasilis vasily vasso vasyl vaughan vaughn vedat vedran veena veera vegard veikko veit velimir venancio
vendula venkat ventu ventura vera verena verinha verity verna vernon vero veronica veronika veronique veruska vesa vesna vi vibeke vibha vic vicen vicenc vicencia vicent vicenta vicente
vicki vickie vicky victoire victor victoria victoriano victorino vidal vidar vidya vigdis viggo vijay vikas viki vikki vikram viktor viktoria viktoriia viktorija viktoriya vilhelm
viljami ville vilma vilmos vimal vinay vince vincent vincenza vincenzo vincze vineet vinicius vinko vinod vinyet viola violaine violant violante violet violeta viorel viorica vipin
vipul viqui vir vira virag viraj viren virgi virgil virgilio virginia virginie virginio virgolino virpi virtudes virve vishal vishnu visitacion vit vitali vitalie vitalii vitaliy
vitinho vito vitor vitoria vitorina vitorino vittoria vittorio viv vivaldo vivek vivian viviana viviane vivien vivienne vjekoslav vlad vladan vladimir vladimira vladislav vlado
vladyslav vlasta vlastimil vojislav vojta vojtech volkan volker volkmar volodymyr vsevolod vyacheslav wade wael wafa wagner wahid wahida walace walburga waldemar waldir walid wallace
wally walmir walt walter waltraud wambui wanda wanderley wanderson wanjiku wanjiru waqar waqas warren washington wasim wayne wei weliton wellington welton wences wenceslao wenche wendel
wendell wendy werner weronika wes wesley wessel weverton whitney wiebe wiebke wieslaw wietse wifredo wiktor wiktoria wilbur wilf wilfred wilfrid wilfried wilhelm will willa willem
willemijn willi william willian willie willow willy wilma wilson wilton wim winfried winifred winnie winona winston wissam witold wojciech wojtek wolf wolfgang wolfram woody woojin
wouter wyatt wynn xabi xabier xacobe xacobo xana xanda xander xandre xaninha xanthe xaver xavi xavier xeila xela xenia xesco xesus xevi xexu xiana xiao xiaofeng xiaoli xiaoming xico
ximena ximo xin xinyi xisca xisco xisto xiuying xoan xoel xose xulio xurxo yaa yacine yago yahia yahya yaiza yan yana yanira yann yannick yannis yaping yaqub yara yaroslav yaroslava yas
yasar yaser yash yashwant yasin yasir yasmeen yasmin yasmina yasmine yass yassin yassine yassir yasuko yasuo yavuz yaw yehor yejin yelena yeliz yemi yeon yeray yesica yesim yetunde
yevgeniya yevhen yevhenii yeyo ygor yiannis yifan yigit yijun yinka ylva yoann yogesh yogita yohan yoichi yoko yola yolanda yolande yoli yona yoni yoona yoshi yoshiko yoshio youko
younes younis yousef youssef yuchen yui yuichi yuji yuka yukari yuki yukiko yukio yuko yulia yuliia yuliya yumi yumiko yuna yunus yuran yuri yurii yuriko yuriy yusra yusuf yusuke yuta
yutaka yuting yuto yves yvette yvon yvonne zac zacarias zach zachary zack zadie zafar zafer zaheer zahid zahida zahir zahra zaida zain zainab zaira zak zakaria zakariae zakariya zaki
zane zanele zara zarko zayn zaynab zbigniew zbynek zdena zdenek zdenka zdravko zdzislaw ze zeca zed zeeshan zefa zeferino zefinha zehra zekeriya zelda zelia zeljka zeljko zena zenaida
zenaide zenilda zenildo zenon zerrin zeynep zeze zezinho zezito zezoca zhanna zhor zia ziad zigor zihan zilda zineb zita zivko zixuan ziya zizi zlatan zlatko zoe zofia zohra zoi zoilo
zola zoltan zoran zoriana zorica zouhair zsanett zsofia zsolt zsuzsa zsuzsanna zubair zuca zuhair zuhal zuleica zuleika zulema zulfiqar zulmira zulmiro zulu zurine zuzana zuzanna
zvonimir zygmunt
`
    .trim()
    .split(/\s+/),
);

/** "Ana-Rita" starts with a first name, too. */
export const isFirstName = (word: string): boolean => firstNames.has(/^[a-zª]*/.exec(foldText(word))![0]);
